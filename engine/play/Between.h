// Interpolation between two steps of the rules, so that movement is smooth at any frame rate. While
// a Between lives, every object that moved in the last step stands between its old and its new
// place; its destructor puts them back. Only drawing happens meanwhile.
#pragma once
#include <vector>

#include "engine/object/SceneObject.h"

class Between {
 public:
  static void BeforeStep();  // remembers the old places

  explicit Between(float part);  // 0: as before the last step, 1: as after it
  ~Between();
  Between(const Between&) = delete;

 private:
  struct Now {
    SceneObject* object;
    vec3 position, scale;
    quat rotation;
  };
  static bool HasJumped(const SceneObject& object, vec3 before);
  std::vector<Now>& moved_;
  double now_, unscaledNow_;
};
