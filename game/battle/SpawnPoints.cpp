#include "game/battle/SpawnPoints.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/physics/Physics.h"

REGISTER(SpawnPoints, Component)

namespace {

std::vector<vec3> Nearest(const SceneObject& points, vec3 to) {
  constexpr size_t kNest = 8;
  std::vector<vec3> places;
  for (const SceneObject* point : points.Children()) places.push_back(point->Position());
  std::ranges::stable_sort(places, {}, [to](vec3 place) { return glm::distance(place, to); });
  places.resize(std::min(places.size(), kNest));
  return places;
}

}  // namespace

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
        if (glm::length(at) < away || !IsFree(at)) continue;
        World::New("Point", object)->SetPosition(at);
        break;
      }
}

void SpawnPoints::AddNests(vec3 upTheScreen) {
  constexpr float kEnd = 38;                  // units from the middle of the map
  constexpr int kAhead = 260, kBehind = 110;  // points; the others are about 150
  const vec3 ahead = upTheScreen * kEnd;
  const std::vector<vec3> nestAhead = Nearest(*object, ahead),
                          nestBehind = Nearest(*object, -ahead);
  Crowd(nestAhead, kAhead);
  Crowd(nestBehind, kBehind);
}

void SpawnPoints::Crowd(const std::vector<vec3>& nest, int count) {
  constexpr float kGoldenAngle = 137.5f;  // no two stand in one place
  for (int i = 0; i < count && !nest.empty(); i++) {
    const vec3 beside = AngleAxis(kGoldenAngle * static_cast<float>(i), kUp) * kRight;
    World::New("Point", object)->SetPosition(nest[i % nest.size()] + beside * (room / 2));
  }
}
