// What waits behind the exit of an escape: a bus, a train, a truck. It calls the squad, everybody
// leaps onto its roof, and off it goes.
#pragma once
#include "engine/object/Component.h"

class EscapeRide : public Component {
 public:
  Ref<SceneObject> smoke;  // of its engine
  FIELDS(smoke)

  void Call();
  void Board(SceneObject& hero);  // without a free seat he cheers beside it

 private:
  void Leave();
  int boarded_ = 0;
};
