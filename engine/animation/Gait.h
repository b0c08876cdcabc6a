// Feet that hold the ground: a clip that walks or runs goes as fast as its body really moves.
#pragma once
#include <optional>

#include "engine/animation/Pose.h"
#include "engine/object/SceneObject.h"

// Units that one round of the clip carries a body, as its feet tell. 0: it does not walk.
float StrideOf(const Skeleton& skeleton, const Clip& clip);

// Where something goes, as its places tell frame after frame.
class Course {
 public:
  void Follow(vec3 place);
  vec3 Now() const { return pace_; }  // units a second; 0 when it was put there

 private:
  vec3 place_{0}, pace_{0};
};

// How fast somebody walks, evened out over a few frames: in a horde one pushes the other.
class Gait {
 public:
  // Units a second, in the body's own space. None: it is on show, or runs against a wall.
  std::optional<float> SpeedOf(const SceneObject& body);

 private:
  Course moves_;
  float speed_ = 0;
};
