#include "game/heroes/Walls.h"

#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"

std::optional<float> WayToWall(vec3 feet, vec3 direction, float most) {
  constexpr float kKnee = .55f;  // what is lower is stepped over; closed ground is not much higher
  const auto wall = Physics::Ray(feet + kUp * kKnee, direction, most,
                                 MaskOf(Layer::TransparentObj, Layer::SceneBounds));
  return wall ? std::optional(wall->distance) : std::nullopt;
}
