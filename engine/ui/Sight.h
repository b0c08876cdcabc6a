// A finger presses only what its owner can have seen. What comes or goes takes no touches until it
// rests; what he did not ask for, and what names a price, not before he has had a look at it.
#pragma once
#include <string>

#include "engine/object/Math.h"

class SceneObject;

namespace ui {

constexpr float kLook = 0.7f;  // seconds

// A page or popup comes or goes: it rests in so many seconds of real time.
void Moves(SceneObject& branch, float restsIn, bool isSurprise = false);

// The price that a button names, empty when it costs nothing. The game knows how that looks.
inline std::string (*priceOn)(const SceneObject& button) = [](const SceneObject&) {
  return std::string();
};

// For the fingers
void NoteTap(vec2 place);  // a price that comes there soon is news, however long it was in sight
bool IsAtRest(const SceneObject& touched);
bool IsPriceSeen(const SceneObject& touched, vec2 place);  // or there is none

}  // namespace ui
