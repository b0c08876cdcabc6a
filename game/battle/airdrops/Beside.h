// What falls or is built where the leader stands: it is seen beside him, where nobody is in it.
#pragma once
#include "engine/object/Component.h"

class Beside : public Component {
 public:
  void Created() override;
  void LateUpdate() override;

  vec3 way{0};  // from where the rules have it
};
