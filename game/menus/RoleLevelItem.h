// One level of a hero: a new weapon, or what it adds to health and power.
#pragma once
#include "engine/object/Component.h"

class Image;
class Text;

class RoleLevelItem : public Component {
 public:
  // set in the template
  Ref<Text> number, weapon_kind, weapon_name, health, power;
  Ref<Image> weapon;
  Ref<SceneObject> weapon_side, attribute_side, health_line, power_line;
  FIELDS(number, weapon_kind, weapon_name, health, power, weapon, weapon_side, attribute_side,
         health_line, power_line)

  int level = 0;
  bool is_Weapon = false;

  void SetData(int newLevel);  // of the hero whose page is open
  void StreamerAnimation();    // it was just reached
};
