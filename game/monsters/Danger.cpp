/*
 * Puts warning marks on the ground. Each ShowDanger turns its shape into an Area, a start point
 * with a direction and a reach, and Mark copies that to the Zone of a new object, which is
 * destroyed after the given seconds. Without a wearer the mark is placed under AllBullet().
 */
#include "game/monsters/Danger.h"

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/render/Marks.h"
#include "game/foundation/effects/Effects.h"

namespace {

constexpr float kHeight = .06f;  // above the ground

struct Area {
  vec3 from, forward;
  float reach, angle = 180, width = 0;
};

SceneObject* Mark(const Area& area, float seconds, SceneObject* wearer) {
  SceneObject* shown =
      World::Instantiate(LoadTemplate("Prefab/Effect/Danger"), area.from + kUp * kHeight,
                         LookRotation(area.forward), wearer ? wearer : AllBullet());
  const auto zone = shown->Get<Zone>();
  zone->reach = area.reach;
  zone->angle = area.angle;
  zone->width = area.width;
  zone->fills = seconds;
  World::Destroy(shown, seconds);
  return shown;
}

}  // namespace

SceneObject* ShowDanger(const Circle& where, float seconds, SceneObject* wearer) {
  return Mark({where.centre, vec3(0, 0, 1), where.radius}, seconds, wearer);
}

SceneObject* ShowDanger(const Cone& where, float seconds, SceneObject* wearer) {
  return Mark({where.tip, where.forward, where.reach, where.angle}, seconds, wearer);
}

SceneObject* ShowDanger(const Box& where, float seconds, SceneObject* wearer) {
  const vec3 forward = where.turn * vec3(0, 0, 1);
  // The mark starts at the near edge, not at the centre: an unturned box at z 5 with half sizes x
  // 1 and z 3 starts at z 2, with reach 6 and width 2.
  return Mark(
      {where.centre - forward * where.half.z, forward, where.half.z * 2, 0, where.half.x * 2},
      seconds, wearer);
}

SceneObject* ShowBurning(const Cone& where, float seconds, SceneObject* wearer) {
  SceneObject* shown = ShowDanger(where, seconds, wearer);
  shown->Get<Zone>()->burns = seconds;
  return shown;
}
