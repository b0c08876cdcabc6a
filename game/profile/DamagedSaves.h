// Restores saves that were damaged or lost since the last start, as far as their backups allow.
#pragma once
#include <string>

// Call it after the tables are read and before any manager loads. Returns what to tell the player,
// a key of the text group "UI"; empty: nothing was damaged. Throws as RestoreSaves does.
std::string BringBackDamagedSaves();

// When progress was last lost for good, a file with its backup; empty: never.
std::string WhenSavesWereLost();
