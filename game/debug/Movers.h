// Ways to move an object, to be tried out: along a curve, or after somebody.
#pragma once
#include <vector>

#include "engine/object/Component.h"

// Hops: one up and down again, a boss also some units to any side.
class BezierTool : public Component {
 public:
  static vec3 CalculateCubicBezierPoint(float t, vec3 start, vec3 control, vec3 end);
  static std::vector<vec3> GetBeizerList(int segments, vec3 start, vec3 control, vec3 end);
  void OpenBeiserMove(bool boss, SceneObject* hopper);

 private:
  Routine MoveByBeizer(bool boss, Ref<SceneObject> hopper);
};

// Flies in an arc to any place.
class Basier : public Component {
 public:
  bool IsStartMove = false;  // off: it stops where it is
  float Time1 = .01f;        // seconds before it leaves
  FIELDS(Time1)

  void SetTargetAndMove(vec3 target);  // as seen from its parent
  void Update() override;

 private:
  std::vector<vec3> path_;
  size_t next_ = 0;
  float waited_ = 0;
};

// Walks behind somebody and tells its animator how fast: "Speed", in units a second.
class testParticle : public Component {
 public:
  Ref<SceneObject> target;
  FIELDS(target)
  void Update() override;
};
