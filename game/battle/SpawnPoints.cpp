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

void SpawnPoints::AddNests(vec3 upTheScreen) {
  constexpr float kBeyond = 30, kHalfWidth = 13;  // units from the middle of the map
  constexpr int kAhead = 260, kBehind = 110;      // points; the others are about 150
  constexpr float kGoldenAngle = 137.5f;  // no two stand in one place
  const vec3 aside = glm::cross(kUp, upTheScreen);
  for (const auto& [way, count] : {std::pair{upTheScreen, kAhead}, {-upTheScreen, kBehind}}) {
    std::vector<vec3> nest;
    for (const SceneObject* point : object->Children())
      if (const vec3 at = point->Position();
          glm::dot(at, way) > kBeyond && std::abs(glm::dot(at, aside)) < kHalfWidth)
        nest.push_back(at);
    for (int i = 0; i < count && !nest.empty(); i++) {
      const vec3 beside = AngleAxis(kGoldenAngle * static_cast<float>(i), kUp) * aside;
      World::New("Point", object)->SetPosition(nest[i % nest.size()] + beside * (room / 2));
    }
  }
}
