// Keeps feet from sliding: a walk or run clip plays as fast as the object really moves.
#pragma once
#include <optional>

#include "engine/animation/Pose.h"
#include "engine/object/SceneObject.h"

// How far one loop of the clip walks, measured at the feet, in units. 0: no walking clip.
float StrideOf(const Skeleton& skeleton, const Clip& clip);

// The velocity of something that is moved by setting its position.
class Course {
 public:
  void Follow(vec3 place);
  vec3 Now() const { return pace_; }  // units a second; 0 after a jump to another place

 private:
  vec3 place_{0}, pace_{0};
};

// The walking speed of a figure, averaged over a few frames: in a crowd they push each other.
class Gait {
 public:
  // Units a second, at scale 1. None: the clip plays at its own speed, as in menus or against a
  // wall.
  std::optional<float> SpeedOf(const SceneObject& body);

 private:
  Course moves_;
  float speed_ = 0;
};
