// Skeletons and how they stand: clips laid over each other turn, move and size the bones;
// PlaceBones makes matrices of it. No drawing in here: rules ask where a muzzle is without a
// window.
#pragma once
#include <glm/glm.hpp>
#include <string>
#include <vector>

#include "engine/animation/Clip.h"

struct Bone {
  std::string name;
  int parent = -1;                    // always before its children
  glm::vec3 at{0}, turn{0}, size{1};  // rest pose, in the parent's space; degrees
};

struct Skeleton {
  std::vector<Bone> bones;
  std::vector<std::string> styles;  // how this body moves, the most special first
  float scale = 1;                  // of the whole

  void Finish();                    // once all bones are there
  int Find(int boneNumber) const {  // -1: has no such bone
    return size_t(boneNumber) < index_.size() ? index_[boneNumber] : -1;
  }
  const glm::mat4& Rest(size_t bone) const { return rest_[bone]; }

 private:
  std::vector<int8_t> index_;    // by BoneNumber
  std::vector<glm::mat4> rest_;  // T(at) R(turn)
};

struct BonePose {
  glm::vec3 turn{0}, move{0}, size{1};
};

class Pose {
 public:
  void Rest(const Skeleton& skeleton);
  // Replaces the tracks that the clip has, the others keep what earlier layers gave them.
  void Lay(const Skeleton& skeleton, const Clip& clip, float percent);
  void Blend(const Pose& from, float weight);              // weight of `from`: 1 is all of it
  void TurnLegs(const Skeleton& skeleton, float degrees);  // the chest stays as it is
  void LiftFoot(const Skeleton& skeleton, float height);   // 1: the left one, -1: the right one
  // Inverse kinematics: turns shoulder and elbow until a hand is at its target, or points there.
  // hand: in the space of its forearm; all arms hang down at rest.
  void Reach(const Skeleton& skeleton, const glm::mat4& world, int forearm, glm::vec3 hand,
             glm::vec3 target);
  const std::vector<BonePose>& Bones() const { return bones_; }

 private:
  std::vector<BonePose> bones_;
};

// Matrices of all bones, in the space of `world`. Reuses the memory of `placed`.
void PlaceBones(const Skeleton& skeleton, const Pose& pose, const glm::mat4& world,
                std::vector<glm::mat4>& placed);
// One of them, without the others.
glm::mat4 PlaceOfBone(const Skeleton& skeleton, const Pose& pose, const glm::mat4& world, int bone);

// Degrees, applied z, x, y.
glm::mat4 Turned(glm::vec3 degrees);
