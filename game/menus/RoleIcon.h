// A hero's pack: portrait, level, fragments. Unpainted plastic until he is owned.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/ReadRolesData.h"

class Button;
class Image;
class Text;

class RoleIcon : public Component {
 public:
  // set in the template
  Ref<Image> window, roleIcon, bar, fill, role_level_icon;
  Ref<Text> roleLevel, roleFragment, unlock_level;
  Ref<SceneObject> arrow_tip, lock_tip,
      red_point;  // can rise; how to get him; has something new to wear
  FIELDS(window, roleIcon, bar, fill, role_level_icon, roleLevel, roleFragment, unlock_level,
         arrow_tip, lock_tip, red_point)
  OPERATIONS(Onclick)

  DataStruct::RoleType roleType{};

  void SetData(DataStruct::RoleType hero);
  void UpdataRoleRedPoint();
  void Onclick();
  void AdvancedRoleIcon();  // a rank-up: the new portrait comes out of the light

 private:
  void ShowFragments(bool owned);
};
