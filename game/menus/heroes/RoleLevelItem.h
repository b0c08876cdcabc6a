// One level of the hero whose page is open: a new weapon, or what it adds to health and power.
// It has four faces, one for each of the two, reached or not.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class Sprite;

struct AttributeUI {
  enum Kind { Weapon = 1, Health, Power };
  int type = Health;
  int64_t number = 0;
};

class RoleLevelItem : public Component {
 public:
  // set in the template
  Ref<SceneObject> level_weapon_Unlock, level_weapon_Lock;
  Ref<SceneObject> level_attribute_Unlock, level_attribute_Lock;
  std::vector<const Sprite*> attribute_sprite_Unlock, attribute_sprite_Lock;  // health, power
  const Sprite *reached_sprite = nullptr, *present_sprite = nullptr;  // where he was; where he is
  FIELDS(level_weapon_Unlock, level_weapon_Lock, level_attribute_Unlock, level_attribute_Lock,
         attribute_sprite_Unlock, attribute_sprite_Lock, reached_sprite, present_sprite)

  int level = 0;
  bool is_Unlock = false, is_Weapon = false;
  int64_t weapon_level = 0;
  std::vector<AttributeUI> attributes_list;
  Ref<SceneObject> temp_obj;  // the face that is shown

  void SetData(bool is_init);  // is_init: the page opens, nothing was gained
  void InitRoleLevelItemState();
  Routine StreamerAnimation();  // it was just reached

 private:
  void ReadGains();
  void ShowFace(bool isPresent);
  void ShowWeapon();
  void ShowAttributes();
  void Write(const char* child, std::string text) const;
};
