// What heroes shoot at. Zombies, and elites with bosses, are two classes with hits of their own;
// here they are one.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/object/SceneObject.h"
#include "game/foundation/tables/RoleType.h"

struct Blow {
  int64_t damage = 0;
  // How a zombie falls depends on it, and whether it is pushed back: only by heroes that
  // do so (HeroKind.cpp).
  DataStruct::RoleType by = DataStruct::RoleType::No_Role;
  float push = 0;  // units; elites and bosses stand firm
};

// Who may be aimed at, and sets off what waits for an enemy: not who still climbs out, has fallen,
// or hides (MonsterBase::HideAs).
bool IsLiveEnemy(const SceneObject& object);
bool HitEnemy(SceneObject& object, const Blow& blow);  // false: it is no enemy
// In the order of their creation.
std::vector<SceneObject*> LiveEnemiesWithin(vec3 centre, float radius);
SceneObject* NearestEnemyWithin(vec3 centre, float radius);     // none: nobody is there
int HitAllWithin(vec3 centre, float radius, const Blow& blow);  // how many
int Explode(vec3 centre, float radius, const Blow& blow, const SceneObject* effect);  // with a bang
// Takes a part of all the life that each of them has: machines are as good at the end of the game
// as at its beginning.
struct Shares {
  float zombie = 0, elite = 0, boss = 0;  // percent
  int zombieTimes = 1, bossTimes = 1;     // so often; elites count as bosses
};
void HitForShares(vec3 centre, float radius, const Shares& shares);
// Factor 0 holds it; it still bites.
void SlowEnemy(SceneObject& enemy, float factor, float seconds, const SceneObject* effect);
void Stun(SceneObject& enemy, float seconds);  // it neither walks nor bites
