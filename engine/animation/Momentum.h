// Smooths how a figure is drawn. Rules turn, start, stop and scale it from one step to the next; on
// the screen it turns and grows gradually, and leans as it starts and stops. Only drawing knows of
// it.
#pragma once
#include "engine/object/SceneObject.h"

class Momentum {
 public:
  // The matrix to draw it with. A figure of twice the weight turns half as fast.
  mat4 Carry(const SceneObject& body, float weight = 1);
  void Push(vec3 way);  // a hit: it staggers that way
  // The legs face where it walks while the chest aims elsewhere: degrees to its right, and whether
  // it walks backwards.
  float Legs() const { return legs_; }
  bool Backwards() const { return backwards_; }
  float Lifts() const;  // turning on the spot it lifts a foot: up to 1 the left, to -1 the right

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
