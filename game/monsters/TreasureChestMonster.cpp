#include "game/monsters/TreasureChestMonster.h"

#include "engine/object/World.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"

REGISTER(TreasureChestMonster, CommonMonsterBase)

namespace {
bool IsFood(const SceneObject& target) {
  return target.layer() == Layer::Mine || target.layer() == Layer::Trap;
}
}  // namespace

bool TreasureChestMonster::MonsterDie(RoleType _type, bool _no_boom) {
  for (int i = 0; i < _chest_number; i++) DropItem();
  return CommonMonsterBase::MonsterDie(_type, _no_boom);
}

CommonMonsterBase::Prey TreasureChestMonster::LookRound() const {
  static Physics::Found near;
  const vec3 place = object->Position();
  Prey prey{nullptr, _track_range * _track_range};
  Physics::Sphere(place, _track_range,
                  MaskOf(Layer::Player, Layer::Mine, Layer::Trap, Layer::DefenseTower), near);
  for (SceneObject* found : near) {
    const vec3 way = found->Position() - place;
    if (const float distance2 = glm::dot(way, way); distance2 < prey.distance2)
      prey = {found, distance2};
  }
  return prey;
}

void TreasureChestMonster::Wander() {
  if (_is_run_state <= 0)
    Go("Run", WalkSpeed() + _add_speed);
  else
    CommonMonsterBase::Wander();
}

const char* TreasureChestMonster::BiteClip(const SceneObject& target) const {
  return IsFood(target) ? "Attack" : "Attack2";
}

void TreasureChestMonster::Strike(SceneObject& target) {
  if (IsFood(target)) {
    _chest_number++;
    return World::Destroy(&target);
  }
  const vec3 way = target.Position() - object->Position();
  if (IsInReach({&target, glm::dot(way, way)})) CommonMonsterBase::Strike(target);
}
