// One damaged file must not make a veteran half a newcomer. `last-good` holds a copy of all saved
// files, never older than a minute of play, and a start that misses one goes back to that copy as a
// whole.
#pragma once
#include <string>

// After the tables and before any manager reads its file. True: the copy came back. Throws when no
// file can be read at all: they belong to a build with another save key, and stay as they are.
bool BringBackDamagedSaves();

// Copies them anew once they have reached the disk: after each purchase, so that a damaged file
// never costs what was paid for.
void RenewLastGoodSaves();
void RenewLastGoodSavesEveryMinute();  // in each frame of the game

std::string WhenSavesCameBack();  // the last time; empty: never
int LastGoodCopies();             // made since the program began
