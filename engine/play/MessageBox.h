// A sentence in a window of its own, for when there is no game to show it. It needs no graphics
// card.
#pragma once
#include <string>

#include "engine/render/Pixels.h"

Pixels PaintMessage(const std::string& text, float scale);  // with a button that says yes

// Back when the player has read it, or the system asks the program to end.
void ShowMessage(const std::string& title, const std::string& text);
