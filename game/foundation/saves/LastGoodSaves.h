// One damaged file must not make a veteran half a newcomer. A start that can read all saved files
// keeps a copy of them, and one that can't goes back to that copy as a whole.
#pragma once

// Before any manager reads its file. True: the state of an earlier start came back. Throws when no
// file can be read at all: they belong to a build with another save key, and stay as they are.
bool BringBackDamagedSaves();
