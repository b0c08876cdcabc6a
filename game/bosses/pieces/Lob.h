// A throw in an arc: what is thrown chases a point that slides down to where it will land.
#pragma once
#include "engine/object/Math.h"

namespace BossNew {

struct Lob {
  vec3 target{0}, lead{0};  // the lead begins above the way
  float speed = 0;          // of both, units a second

  // Where it is after a frame.
  vec3 Next(vec3 place, float seconds);
  float Seconds(vec3 from) const;  // until it lands
  bool IsThere(vec3 place, float seconds) const;
};

}  // namespace BossNew
