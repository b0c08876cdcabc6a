#include "game/foundation/Walls.h"

#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"

std::optional<float> WayToWall(vec3 feet, vec3 direction, float most) {
  constexpr float kKnee = .55f;  // what is lower is stepped over; closed ground is not much higher
  const auto wall = Physics::Ray(feet + kUp * kKnee, direction, most,
                                 MaskOf(Layer::TransparentObj, Layer::SceneBounds));
  return wall ? std::optional(wall->distance) : std::nullopt;
}

vec3 ClearOfWalls(vec3 feet, vec3 way, float width) {
  const auto isClear = [feet](vec3 way) { return !WayToWall(feet, way, glm::length(way)); };
  for (const float degrees : {0.f, 35.f, -35.f, 70.f, -70.f, 105.f, -105.f, 140.f, -140.f}) {
    const vec3 turned = AngleAxis(degrees, kUp) * way;
    const vec3 side = glm::cross(kUp, Normalized(turned)) * (width / 2);
    if (isClear(turned) && (width == 0 || (isClear(turned + side) && isClear(turned - side))))
      return turned;
  }
  return width > 0 ? ClearOfWalls(feet, way) : way;
}
