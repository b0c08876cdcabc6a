// On what may stand where the leader is: he shines through the toys below it.
#pragma once
#include "engine/object/Component.h"

class SeeThrough : public Component {
 public:
  float radius = 2.6f;  // units around him
  FIELDS(radius)

  void Update() override;

 private:
  float faded_ = 0;  // 0 to 1
};
