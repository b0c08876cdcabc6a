#include "engine/animation/Pose.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/object/Math.h"

namespace {

glm::mat3 Turned3(glm::vec3 degrees) {
  const glm::vec3 a = glm::radians(degrees), s = glm::sin(a), c = glm::cos(a);
  // Ry * Rx * Rz, multiplied out
  return {c.y * c.z + s.y * s.x * s.z,
          c.x * s.z,
          -s.y * c.z + c.y * s.x * s.z,
          -c.y * s.z + s.y * s.x * c.z,
          c.x * c.z,
          s.y * s.z + c.y * s.x * c.z,
          s.y * c.x,
          -s.x,
          c.y * c.x};
}

// up * T(at) * R(turn) * S(size) for matrices whose last row is 0 0 0 1
glm::mat4 Child(const glm::mat4& up, glm::vec3 at, const glm::mat3& turn, glm::vec3 size) {
  const glm::mat3 basis = glm::mat3(up) * turn;
  return {glm::vec4(basis[0] * size.x, 0), glm::vec4(basis[1] * size.y, 0),
          glm::vec4(basis[2] * size.z, 0), up * glm::vec4(at, 1)};
}

}  // namespace

glm::mat4 Turned(glm::vec3 degrees) { return glm::mat4(Turned3(degrees)); }

void Skeleton::Finish() {
  index_.clear();
  rest_.clear();
  for (size_t i = 0; i < bones.size(); i++) {
    const size_t number = BoneNumber(bones[i].name);
    if (number >= index_.size()) index_.resize(number + 1, -1);
    index_[number] = int8_t(i);
    rest_.push_back(glm::translate(glm::mat4(1), bones[i].at) * Turned(bones[i].turn));
  }
}

void Pose::Rest(const Skeleton& skeleton) { bones_.assign(skeleton.bones.size(), {}); }

void Pose::Lay(const Skeleton& skeleton, const Clip& clip, float percent) {
  for (const ClipTrack& track : clip.tracks) {
    const int bone = skeleton.Find(track.bone);
    if (bone < 0) continue;
    if (!track.turn.empty()) bones_[bone].turn = ValueAt(track.turn, percent, clip.loop);
    if (!track.move.empty()) bones_[bone].move = ValueAt(track.move, percent, clip.loop);
    if (!track.size.empty()) bones_[bone].size = ValueAt(track.size, percent, clip.loop);
  }
}

void Pose::Blend(const Pose& from, float weight) {
  if (from.bones_.size() != bones_.size()) return;
  for (size_t i = 0; i < bones_.size(); i++) {
    const glm::vec3 way = from.bones_[i].turn - bones_[i].turn;
    bones_[i].turn += weight * (way - 360.f * glm::round(way / 360.f));  // the shorter one
    bones_[i].move = glm::mix(bones_[i].move, from.bones_[i].move, weight);
    bones_[i].size = glm::mix(bones_[i].size, from.bones_[i].size, weight);
  }
}

void Pose::TurnLegs(const Skeleton& skeleton, float degrees) {
  static const int kHips = BoneNumber("hips"), kChest = BoneNumber("chest");
  const int hips = skeleton.Find(kHips), chest = skeleton.Find(kChest);
  if (hips < 0 || chest < 0 || bones_.size() != skeleton.bones.size()) return;
  bones_[hips].turn.y += degrees;
  bones_[chest].turn.y -= degrees;
}

void Pose::LiftFoot(const Skeleton& skeleton, float height) {
  static const int kLeft[] = {BoneNumber("leg.L"), BoneNumber("shin.L")},
                   kRight[] = {BoneNumber("leg.R"), BoneNumber("shin.R")};
  const int* side = height > 0 ? kLeft : kRight;
  const int leg = skeleton.Find(side[0]), shin = skeleton.Find(side[1]);
  if (height == 0 || leg < 0 || shin < 0 || bones_.size() != skeleton.bones.size()) return;
  bones_[leg].turn.x -= 40 * std::abs(height);
  bones_[shin].turn.x += 70 * std::abs(height);
}

void Pose::Reach(const Skeleton& skeleton, const glm::mat4& world, int forearm, glm::vec3 hand,
                 glm::vec3 target) {
  const glm::vec3 elbow = skeleton.bones[forearm].at;  // seen from the shoulder
  const int arm = skeleton.bones[forearm].parent;
  const glm::mat4 chest = PlaceOfBone(skeleton, *this, world, skeleton.bones[arm].parent);
  const glm::vec3 way =
      glm::vec3(glm::inverse(chest) * glm::vec4(target, 1)) - skeleton.bones[arm].at;
  const float upper = glm::length(elbow), lower = glm::length(hand);
  const float straightness =
      (glm::dot(way, way) - upper * upper - lower * lower) / (2 * upper * lower);
  const float bend = glm::degrees(std::acos(glm::clamp(straightness, -1.f, 1.f)));
  bones_[forearm] = {{-bend, 0, 0}};
  const glm::vec3 reached = elbow + Turned3(bones_[forearm].turn) * hand;
  bones_[arm] = {ToEuler(glm::quat(reached, way))};
}

static glm::mat4 OnParent(const Skeleton& skeleton, const Pose& pose, size_t i,
                          const glm::mat4& parent) {
  const Bone& bone = skeleton.bones[i];
  const BonePose& now = pose.Bones()[i];
  const glm::mat3 rest(skeleton.Rest(i));
  const glm::mat3 turn = now.turn == glm::vec3(0) ? rest : rest * Turned3(now.turn);
  return Child(parent, bone.at + now.move, turn, bone.size * now.size);
}

void PlaceBones(const Skeleton& skeleton, const Pose& pose, const glm::mat4& world,
                std::vector<glm::mat4>& placed) {
  placed.resize(skeleton.bones.size());
  const glm::mat4 root = glm::scale(world, glm::vec3(skeleton.scale));
  for (size_t i = 0; i < placed.size(); i++) {
    const int parent = skeleton.bones[i].parent;
    placed[i] = OnParent(skeleton, pose, i, parent < 0 ? root : placed[parent]);
  }
}

glm::mat4 PlaceOfBone(const Skeleton& skeleton, const Pose& pose, const glm::mat4& world,
                      int bone) {
  const int parent = skeleton.bones[bone].parent;
  return OnParent(skeleton, pose, bone,
                  parent < 0 ? glm::scale(world, glm::vec3(skeleton.scale))
                             : PlaceOfBone(skeleton, pose, world, parent));
}
