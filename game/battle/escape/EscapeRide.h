// What waits behind the exit of an escape: a bus, a train, a truck. It calls the squad, everybody
// leaps onto its roof, and off it goes.
#pragma once
#include "engine/object/Component.h"
#include "engine/time/Tween.h"

class EscapeRide : public Component {
 public:
  Ref<SceneObject> smoke;  // of its engine
  FIELDS(smoke)

  void Call();
  int TakeSeat() { return ++taken_; }  // from 1; those after the last stand on shoulders
  vec3 Beside(int seat) const;         // where he leaps
  TweenHandle Board(SceneObject& hero, int seat);  // runs until he is seen to stand up there
  void Leave();                                    // ever faster

 private:
  vec3 Seat(int number) const;
  int taken_ = 0;
  bool leaves_ = false;
};
