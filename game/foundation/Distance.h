#pragma once
#include <glm/geometric.hpp>

#include "engine/object/Math.h"

// Squared: enough to tell what is nearer, and a horde asks often.
inline float Distance2(vec3 a, vec3 b) { return glm::dot(a - b, a - b); }
