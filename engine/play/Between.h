// While one lives, everything that moved in the last step stands between its two places: what is
// drawn meanwhile moves evenly, whatever beat the display has. The rules never see it.
#pragma once
#include <vector>

#include "engine/object/SceneObject.h"

class Between {
 public:
  static void BeforeStep();  // from now on places are remembered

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
