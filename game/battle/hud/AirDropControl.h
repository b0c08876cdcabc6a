// The plane that brings an airdrop: it crosses the display.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class AirDropControl : public Component {
 public:
  static inline Ref<AirDropControl> _intance;

  Ref<SceneObject> airplane_animal_parent, airplane_animal_obj;  // it heads for the upper right
  FIELDS(airplane_animal_parent, airplane_animal_obj)

  std::vector<Ref<SceneObject>> airplane_animal_list;

  void Created() override { _intance = this; }
  void Disabled() override { DestroyAirPlane(); }  // the battle is over

  void AirPlaneAnimal();
  void DestroyAirPlane();
};
