/*
 * Measures rounded boxes: the space they fill, how far apart they are and when a moving one first
 * touches another. `FirstTouch` asks `Gap` again and again along the way, and `Gap` takes the
 * cheapest sum that fits: a point's distance for spheres and upright capsules, Bullet's solver for
 * the rest. The sharp boxes are measured first and the radii taken off at the end.
 */
#include "engine/physics/Volume.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

namespace {

bool IsUpright(const Volume& volume) { return volume.turn[1].y > 0.9999f; }
bool IsPole(const Volume& volume) { return volume.half.x == 0 && volume.half.z == 0; }

// Of an upright capsule only the point at the other one's height matters.
glm::vec3 NearestOfPole(const Volume& pole, const Volume& other) {
  const float reach = pole.half.y;
  return pole.centre + glm::vec3(0, glm::clamp(other.centre.y - pole.centre.y, -reach, reach), 0);
}

btTransform Placed(const Volume& volume) {
  const glm::mat3& t = volume.turn;
  return btTransform(
      btMatrix3x3(t[0].x, t[1].x, t[2].x, t[0].y, t[1].y, t[2].y, t[0].z, t[1].z, t[2].z),
      btVector3(volume.centre.x, volume.centre.y, volume.centre.z));
}

// Bullet gives boxes a margin of its own; with 0 the core is exactly `half`, as `Gap` takes off
// the rounding itself.
btBoxShape Core(const Volume& volume) {
  btBoxShape core(btVector3(volume.half.x, volume.half.y, volume.half.z));
  core.setMargin(0);
  return core;
}

}  // namespace

Bounds BoundsOf(const Volume& volume) {
  const glm::mat3& t = volume.turn;
  const glm::vec3 reach = glm::abs(t[0]) * volume.half.x + glm::abs(t[1]) * volume.half.y +
                          glm::abs(t[2]) * volume.half.z + volume.radius;
  return {volume.centre - reach, volume.centre + reach};
}

float Distance(const Volume& volume, glm::vec3 point) {
  // A vector times a matrix uses the transpose, which for a rotation is the inverse: the point is
  // now in the box's own axes.
  const glm::vec3 local = (point - volume.centre) * volume.turn;
  const glm::vec3 out = glm::abs(local) - volume.half;
  const float inside = glm::min(glm::max(out.x, glm::max(out.y, out.z)), 0.0f);
  // With half 1 and no radius, a point 3 along x has out (2, -1, -1) and distance 2; the centre
  // has -1.
  return glm::length(glm::max(out, glm::vec3(0))) + inside - volume.radius;
}

float Gap(const Volume& a, const Volume& b) {
  if (a.half == glm::vec3(0)) return Distance(b, a.centre) - a.radius;
  if (b.half == glm::vec3(0)) return Distance(a, b.centre) - b.radius;
  if (IsUpright(a) && IsUpright(b)) {
    if (IsPole(a)) return Distance(b, NearestOfPole(a, b)) - a.radius;
    if (IsPole(b)) return Distance(a, NearestOfPole(b, a)) - b.radius;
  }
  const btBoxShape coreA = Core(a), coreB = Core(b);
  btGjkEpaSolver2::sResults result;
  const btVector3 guess(b.centre.x - a.centre.x, b.centre.y - a.centre.y, b.centre.z - a.centre.z);
  const bool apart = btGjkEpaSolver2::Distance(&coreA, Placed(a), &coreB, Placed(b), guess, result);
  // Overlapping cores count as 0 apart, so the result is then no depth, just 0 or less.
  return (apart ? result.distance : 0) - a.radius - b.radius;
}

std::optional<float> FirstTouch(const Volume& moving, glm::vec3 way, const Volume& other) {
  constexpr float kTouching = 1e-4f;
  const float length = glm::length(way);
  Volume now = moving;
  float gap = Gap(now, other);
  if (gap <= kTouching) return 0.0f;
  // Along a straight way the gap between convex volumes is a convex curve: going on in a line
  // through its last two points never passes the first touch.
  float gone = 0, step = gap;
  for (int i = 0; i < 32; ++i) {
    // A way of no length ends here, before anything is divided by it.
    if (gone + step > length) return std::nullopt;
    now.centre = moving.centre + way * ((gone + step) / length);
    const float next = Gap(now, other);
    gone += step;
    if (next <= kTouching) return gone / length;
    if (next >= gap) return std::nullopt;  // it goes away again
    // Gaps of 4 and then 2 after a step of 4 give 2 * 4 / (4 - 2) = 4 for the next step.
    step = glm::max(next, next * step / (gap - next));
    gap = next;
  }
  return std::nullopt;
}
