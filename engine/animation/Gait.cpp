/*
 * Measures how far a clip walks and how fast a body really moves, so that a player can match the
 * two. StrideOf samples the path of both feet over one loop and remembers the result;
 * Gait::SpeedOf smooths the speed from frame to frame. SpeedOf is meant to be called once a frame,
 * since each call moves its state on by Time::delta.
 */
#include "engine/animation/Gait.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "engine/navigation/Agent.h"

namespace {

constexpr int kSamples = 50;
constexpr float kOnGround = .08f;              // above the lowest point of the feet
constexpr float kLeastStride = .3f;            // less is only swaying
constexpr float kSettles = 12;                 // a second
constexpr float kFastest = 40, kStands = .3f;  // units a second: faster, it was put there

// Gives 51 places, both ends of the loop included, or none if the skeleton lacks the bone.
std::vector<vec3> PathOf(const char* foot, const Skeleton& skeleton, const Clip& clip) {
  std::vector<vec3> path;
  const int bone = skeleton.Find(BoneNumber(foot));
  Pose pose;
  std::vector<mat4> placed;
  for (int i = 0; bone >= 0 && i <= kSamples; i++) {
    pose.Rest(skeleton);
    pose.Lay(skeleton, clip, 100.f * float(i) / kSamples);
    PlaceBones(skeleton, pose, mat4(1), placed);
    path.push_back(placed[bone] * vec4(0, -.24f, 0, 1));
  }
  return path;
}

// The usual speed of the foot that carries the body: at both ends of its way it turns round.
float Measure(const Skeleton& skeleton, const Clip& clip) {
  const std::vector<vec3> left = PathOf("shin.L", skeleton, clip),
                          right = PathOf("shin.R", skeleton, clip);
  if (left.empty() || right.empty()) return 0;
  float ground = left[0].y;
  for (const auto* path : {&left, &right})
    for (const vec3& place : *path) ground = std::min(ground, place.y);
  std::vector<float> steps;
  for (size_t i = 1; i < left.size(); i++) {
    // The lower foot carries the body. Both places of a step are taken from that same foot, else
    // changing feet would count as a step.
    const auto& foot = left[i].y < right[i].y ? left : right;
    if (std::max(foot[i - 1].y, foot[i].y) < ground + kOnGround * skeleton.scale)
      steps.push_back(foot[i - 1].z - foot[i].z);
  }
  if (steps.empty()) return 0;
  // The median leaves out the slow steps where a foot turns round. A middle step of .03 makes a
  // stride of 1.5, as the loop has 50 steps.
  std::nth_element(steps.begin(), steps.begin() + steps.size() / 2, steps.end());
  const float stride = steps[steps.size() / 2] * kSamples;
  // Feet that go the other way give a negative stride and so count as no walk, too.
  return stride > kLeastStride * skeleton.scale ? stride : 0;
}

}  // namespace

float StrideOf(const Skeleton& skeleton, const Clip& clip) {
  if (!clip.loop) return 0;
  if (clip.stride > 0) return clip.stride * skeleton.scale;
  // Known by address, so skeletons and clips must stay where they are. A stride of 0 is remembered
  // as well.
  static std::map<std::pair<const Skeleton*, const Clip*>, float> known;
  const auto [found, isNew] = known.try_emplace({&skeleton, &clip});
  if (isNew) found->second = Measure(skeleton, clip);
  return found->second;
}

void Course::Follow(vec3 place) {
  const vec3 step = place - std::exchange(place_, place);
  // While time stands still the last pace is kept, and nothing is divided by 0.
  if (Time::delta > 0) pace_ = step / Time::delta;
  if (glm::length(pace_) > kFastest) pace_ = vec3(0);
}

std::optional<float> Gait::SpeedOf(const SceneObject& body) {
  // Followed even while a walker gives the speed, so that the place is fresh when the walker
  // stops.
  moves_.Follow(body.Position());
  const MeshWalker* walker = body.Above<MeshWalker>();
  const bool walks = walker && walker->IsRunning();
  const float pace = glm::length(walks ? walker->Velocity() : moves_.Now());
  // Goes part of the way each frame: .2 of it at 60 frames a second. The min keeps a long frame
  // from overshooting. Dividing by the height's scale gives the speed at scale 1.
  speed_ += (pace / body.WorldScale().y - speed_) * std::min(1.f, kSettles * Time::delta);
  if (!walks && speed_ < kStands) return {};
  return speed_;
}
