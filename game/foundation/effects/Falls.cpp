/*
 * Picks the direction in which a falling hero overlaps others and walls least, and turns him there
 * with a short tween. The limbs' places come from the lying pose of the body's first running clip;
 * that shape is then tried in steps of 15 degrees until one touches nothing or the circle is done.
 * Without a figure, a running clip or that clip in the model, nobody turns.
 */
#include "game/foundation/effects/Falls.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Figure.h"
#include "engine/time/Tween.h"
#include "game/foundation/Walls.h"

namespace {

constexpr float kTurns = .4f;  // seconds: until he has lost his balance
constexpr float kRoom = 1.8f;  // units: half a hero, and some air
constexpr int kWays = 24;      // in which he may fall
constexpr float kLongest = 8;  // units

struct Limb {
  float way, reach;  // of kWays, from where he stands; units
  float radius;
};

vec3 Along(float way) { return AngleAxis(way * 360 / kWays, kUp) * kForward; }

std::vector<Limb> LyingLimbs(const Figure& body, const Clip& fall) {
  const Model& toy = body.Toy();
  Pose pose;
  pose.Rest(toy.skeleton);
  pose.Lay(toy.skeleton, fall, 100);
  std::vector<mat4> bones;
  PlaceBones(toy.skeleton, pose, body.object->Matrix(), bones);
  const float size = body.object->WorldScale().y * toy.skeleton.scale;
  std::vector<Limb> limbs;
  for (const ModelPart& part : toy.parts) {
    const vec3 place = vec3(bones[part.bone] * part.place[3]) - body.object->Position();
    const float way = glm::degrees(std::atan2(place.x, place.z)) * kWays / 360;
    limbs.push_back({way, glm::length(vec2(place.x, place.z)), size * glm::length(part.size) / 4});
  }
  return limbs;
}

}  // namespace

void FallBeside(const std::vector<vec3>& others, SceneObject& who, const Animator& body) {
  const Figure* figure = body.object->Below<Figure>(true);
  std::vector<Animator::BodyClip> clips;
  body.BodyClips(clips);
  const Clip* fall =
      figure && !clips.empty() ? figure->Toy().FindClip(clips.front().name) : nullptr;
  if (!fall) return;

  // One distance per direction, measured once, because overlap may run 25 times. No wall within 8
  // units counts as a wall at 8.
  std::array<float, kWays> walls;
  for (int way = 0; way < kWays; way++)
    walls[way] = WayToWall(who.Position(), Along(float(way)), kLongest).value_or(kLongest);
  const std::vector<Limb> limbs = LyingLimbs(*figure, *fall);
  // How deep he would lie in others and in walls.
  const auto overlap = [&](int turn) {
    float sum = 0;
    for (const Limb& limb : limbs) {
      const float way = limb.way + float(turn);
      const vec3 place = who.Position() + Along(way) * limb.reach;
      // The way can be negative, so two full circles are added before the remainder: a limb at
      // -11.6 with turn -12 gives -23.6, rounds to -24, and -24 + 48 = 24 is entry 0.
      sum +=
          std::max(limb.reach + limb.radius - walls[(std::lround(way) + 2 * kWays) % kWays], 0.f);
      for (const vec3 other : others)
        sum += std::max(limb.radius + kRoom - glm::distance(other, place), 0.f);
    }
    return sum;
  };
  int best = 0;
  float least = overlap(0);
  for (int tries = 1; tries <= kWays && least > 0; tries++) {
    // Goes 1, -1, 2, -2 and so on to 12, -12. As a later turn has to be strictly better, the
    // smaller one wins a tie.
    const int turn = (tries + 1) / 2 * (tries % 2 ? 1 : -1);
    if (const float now = overlap(turn); now < least) least = now, best = turn;
  }
  if (best == 0) return;
  // Counted from the rotation at the start, so that the steps of the tween don't add up; a best of
  // 3 ends at 45 degrees.
  const auto turn = [&who, from = who.Rotation()](float ways) {
    who.SetRotation(AngleAxis(ways * 360 / kWays, kUp) * from);
  };
  CountTo(&who, 0, float(best), kTurns, turn).Ease(Smooth);
}
