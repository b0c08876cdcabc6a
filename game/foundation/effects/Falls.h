// Whoever falls lies beside those who stand around him, not in them.
#pragma once
#include <vector>

#include "engine/object/Math.h"

class Animator;
class SceneObject;

// As the body's running clip begins to throw him over: he turns on the way down, as little as it
// takes to hit neither them nor a wall.
void FallBeside(const std::vector<vec3>& others, SceneObject& who, const Animator& body);
