#include "game/battle/SpawnPoints.h"

#include "engine/object/World.h"
#include "engine/physics/Physics.h"

REGISTER(SpawnPoints, Component)

void SpawnPoints::Started() {
  constexpr int kReach = 10; // points from the middle to the rim of the largest map
  std::vector<SceneObject*> found;
  for (int z = -kReach; z < kReach; ++z)
    for (int x = -kReach; x < kReach; ++x) {
      const vec3 at = vec3(x + .5f, 0, z + .5f) * step;
      Physics::Sphere(at, .1f, MaskOf(Layer::Grounds), found);
      if (found.empty()) continue;
      Physics::Sphere(at, room, MaskOf(Layer::TransparentObj, Layer::SceneBounds), found);
      if (found.empty()) World::New("Point", object)->SetPosition(at);
    }
}
