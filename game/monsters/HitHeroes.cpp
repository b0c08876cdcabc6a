/*
 * Finds the "Player" objects within range by a physics sphere and deals the full damage, whatever
 * the distance, to those with a RoleController.
 */
#include "game/monsters/HitHeroes.h"

#include "engine/physics/Physics.h"
#include "game/heroes/RoleController.h"

void HitHeroesAround(vec3 place, float range, int64_t damage) {
  static Physics::Found near;
  Physics::Sphere(place, range, {"Player"}, near);
  for (SceneObject* found : near)
    if (auto hero = found->Get<RoleController>()) hero->HitPlayer(damage, true);
}
