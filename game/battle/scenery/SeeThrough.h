// On what may stand where the leader is, or before him: he shines through the toys below it.
#pragma once
#include "engine/object/Component.h"

class SeeThrough : public Component {
 public:
  float radius = 2.6f;  // units around him
  float height = 0;     // so high it hides whoever of the squad is behind it, too
  FIELDS(radius, height)

  void Update() override;

 private:
  bool Hides(vec3 hero) const;
  float faded_ = 0;  // 0 to 1
};
