// What bursts, slams or splashes hurts every hero around.
#pragma once
#include <cstdint>

#include "engine/object/Math.h"

void HitHeroesAround(vec3 place, float range, int64_t damage);
