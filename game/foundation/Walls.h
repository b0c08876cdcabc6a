// What nobody can walk through: houses, cars, hedges, the bank of a pond, the rim of the field.
#pragma once
#include <optional>

#include "engine/object/Math.h"

// How far the next wall is from somebody's feet, if there is one within `most` units.
std::optional<float> WayToWall(vec3 feet, vec3 direction, float most);

// The same way, turned as little as it takes to meet no wall. In a nook it stays as it was.
// Width: what comes to lie at its end needs so much room.
vec3 ClearOfWalls(vec3 feet, vec3 way, float width = 0);
