// What nobody can walk through: houses, cars, hedges, the bank of a pond, the rim of the field.
#pragma once
#include <optional>

#include "engine/object/Math.h"

// How far the next wall is from somebody's feet, if there is one within `most` units.
std::optional<float> WayToWall(vec3 feet, vec3 direction, float most);
