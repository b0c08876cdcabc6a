// What the game is doing, for its window: see engine/play/Program.h.
#pragma once
#include "engine/play/Program.h"

Program::Activity ActivityOfGame();
