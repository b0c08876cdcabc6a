/*
 * Finds open places and flies things along curves. SpotAround draws random points until one passes
 * IsClear. An ArcFlight is laid out by Begin and moved by Fly each frame until that returns true;
 * Drop ends it early, and empty points_ mean that nothing flies.
 */
#include "game/bosses/numbered/Spots.h"

#include "engine/object/SceneObject.h"
#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/time/Chance.h"
#include "engine/time/Timers.h"

namespace {
constexpr float kNear = 2, kSpread = 5;
constexpr int kDraws = 30;
constexpr float kPointsASecond = 55;
}  // namespace

bool IsClear(vec3 from, vec3 to, float farther) {
  const vec3 way = to - from;
  return !Physics::Ray(from + kEyes, Normalized(way), glm::length(way) + farther,
                       MaskOf(Layer::TransparentObj));
}

vec3 SpotAround(vec3 centre, vec3 seenFrom, float farther) {
  for (int draw = 0; draw < kDraws; draw++) {
    const vec2 point = Chance::InCircle() * kSpread;
    const float away = glm::length(point);
    // The centre has no direction, and dividing by its length would fail.
    if (away == 0) continue;
    // Pushes the draw outwards, so none lands closer than kNear: one at 3 units ends up at 5.
    const vec2 offset = point / away * (kNear + away);
    const vec3 spot = centre + vec3(offset.x, 0, offset.y);
    if (IsClear(spot, seenFrom, farther)) return spot;
  }
  return centre;
}

// `last` must not exceed `count`, since Fly takes points_ at every index below it.
void ArcFlight::Begin(vec3 from, vec3 to, vec3 bend, int count, int last, float waits) {
  const vec3 apex = (from + to) * .5f + bend;
  points_.clear();
  for (int i = 0; i < count; i++)
    points_.push_back(Bezier(from, apex, to, static_cast<float>(i) / static_cast<float>(count)));
  last_ = last;
  ground_ = to.y;
  waits_ = waits;
  flown_ = 0;
}

// Ask right after Begin: 40 points and a wait of .03 make about .76 seconds.
float ArcFlight::Seconds() const { return waits_ + static_cast<float>(last_) / kPointsASecond; }

void ArcFlight::Drop(SceneObject& flier) {
  if (points_.empty()) return;
  points_.clear();
  const vec3 at = flier.Position();
  flier.SetPosition({at.x, ground_, at.z});
}

bool ArcFlight::Fly(SceneObject& flier) {
  if (points_.empty() || (waits_ > 0 && !CountDown(waits_))) return false;
  flown_ += Time::delta * kPointsASecond;
  // The small addition keeps a sum such as 2.9999 from counting as 2.
  const int point = static_cast<int>(flown_ + .01f);
  if (point < last_) {
    flier.SetPosition(points_[static_cast<size_t>(point)]);
    return false;
  }
  // Arrival does not move the flier: it stays at the last point it was given.
  points_.clear();
  return true;
}
