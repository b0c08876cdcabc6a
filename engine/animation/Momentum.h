// Rules turn, start, stop and enlarge a body from one step to the next. The eye expects weight: it
// is drawn turning round, growing, leaning into its start and against its stop. No rule ever sees
// that.
#pragma once
#include "engine/object/SceneObject.h"

class Momentum {
 public:
  // Where it is drawn now. Twice the weight turns round half as fast.
  mat4 Carry(const SceneObject& body, float weight = 1);
  void Push(vec3 way);  // a blow: it reels for a moment
  // Legs run where he goes, whatever he aims at: degrees to his right, and whether they go back.
  float Legs() const { return legs_; }
  bool Backwards() const { return backwards_; }
  float Lifts() const;  // a foot, as it turns on the spot: 1 the left one, -1 the right one

 private:
  void Turn(float yaw, float weight, float dt);
  void Lean(vec3 pace, float size, float dt);
  void Stride(vec3 pace, float weight, float dt);
  bool TakesStep(float weight, float dt);

  double then_ = -1, pushed_ = -1;
  vec3 place_{0};
  float yaw_ = 0, turning_ = 0;  // degrees, and a second
  float size_ = 1, growing_ = 0;
  float legs_ = 0, step_ = 0;  // feet lifted since it began to turn on the spot
  bool backwards_ = false;
  vec3 carried_{0}, lean_{0}, leaning_{0};  // units a second; degrees, and a second
};
