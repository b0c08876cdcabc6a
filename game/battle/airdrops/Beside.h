// What falls or is built where the leader stands: it is seen beside him, where nobody is in it.
#pragma once
#include "engine/object/Component.h"

class Beside : public Component {
 public:
  void Created() override;
  void LateUpdate() override;

  // What comes out of somebody is seen where he was.
  static void SameFor(SceneObject* next, const SceneObject& before);

 private:
  vec3 way_{0};  // from where the rules have it
};
