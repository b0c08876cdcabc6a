// What a player hears of the battle as a whole: all of it swells with the horde around the squad,
// and a heart beats while the captain's bar is red.
#pragma once
#include "engine/object/Component.h"

class FightSound : public Component {
 public:
  Ref<SceneObject> heart;  // plays while it is shown
  FIELDS(heart)

  void Started() override;
  void Destroyed() override;

  float Hear(float horde);  // its size, 0 to 1; called each time it is looked at

 private:
  float usual = .5f;  // size of the horde lately

  void Listen();
};
