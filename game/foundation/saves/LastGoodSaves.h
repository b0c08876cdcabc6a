// Every saved file has a copy, see SaveFiles.h. One that is damaged comes back from there and costs
// no other file: what can be read stays as it is.
#pragma once
#include <string>

// After the tables and before any manager reads its file. Answers what the player has to be told, a
// text of the group "UI"; empty: nothing was damaged. Throws when saves belong to a build with
// another save key or to another user, and changes nothing.
std::string BringBackDamagedSaves();

std::string WhenSavesWereLost();  // the last time, with their copies; empty: never
