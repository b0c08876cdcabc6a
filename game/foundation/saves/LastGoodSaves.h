// Every saved file has a copy, see SaveFiles.h. One that is damaged comes back from there and costs
// no other file: what can be read stays as it is.
#pragma once
#include <string>

// After the tables and before any manager reads its file. True: something came back. Throws when
// saves belong to a build with another save key, and changes nothing.
bool BringBackDamagedSaves();

std::string WhenSavesWereLost();  // the last time, with their copies; empty: never
