// What becomes of a game whose files were damaged or have gone since the last start.
#pragma once
#include <string>

// After the tables and before any manager reads its file. Answers what the player has to be told, a
// text of the group "UI"; empty: nothing was damaged. Throws as RestoreSaves does.
std::string BringBackDamagedSaves();

// The last time that something of worth was, with its copy; empty: never.
std::string WhenSavesWereLost();
