// Drivers compile a shader when something is drawn with it for the first time, which takes up to a
// tenth of a second. Here everything is drawn once beside the game, while the studio's name shows:
// the driver keeps what it has compiled, and finds it again when the game draws the same.
#pragma once

void BeginRehearsal();
bool IsRehearsed();  // always, where none was begun
