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
  // Runs until he is seen to stand up there, on a comrade's shoulders when all seats are taken.
  TweenHandle Board(SceneObject& hero);
  void Leave();  // ever faster

 private:
  int boarded_ = 0;
  bool leaves_ = false;
};
