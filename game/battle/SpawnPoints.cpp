#include "game/battle/SpawnPoints.h"

#include "engine/object/World.h"
#include "engine/physics/Physics.h"

REGISTER(SpawnPoints, Component)

bool SpawnPoints::IsFree(vec3 at) const {
  static std::vector<SceneObject*> found;
  Physics::Sphere(at, .1f, MaskOf(Layer::Grounds), found);
  if (found.empty()) return false;
  Physics::Sphere(at, room, MaskOf(Layer::TransparentObj, Layer::SceneBounds), found);
  return found.empty();
}

void SpawnPoints::Started() {
  constexpr int kReach = 7;  // points from the middle to the rim
  constexpr vec3 kAside[] = {
      {0, 0, 0}, {2, 0, 0}, {-2, 0, 0}, {0, 0, 2}, {0, 0, -2}};  // where something stands
  for (int z = -kReach; z < kReach; ++z)
    for (int x = -kReach; x < kReach; ++x)
      for (const vec3 aside : kAside) {
        const vec3 at = vec3(x + .5f, 0, z + .5f) * step + aside;
        if (!IsFree(at)) continue;
        World::New("Point", object)->SetPosition(at);
        break;
      }
}
