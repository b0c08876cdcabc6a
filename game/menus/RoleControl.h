// The hero tab: every hero hangs as a pack on the wall.
#pragma once
#include <vector>

#include "game/foundation/ReadRolesData.h"
#include "game/menus/TabPage.h"

class RoleIcon;
class Text;

class RoleControl : public TabPage {
 public:
  static inline Ref<RoleControl> _instance;

  // set in the scene file
  Ref<SceneObject> roleIcon_obj;  // template of the cards
  Ref<Text> guides;               // books for rank-ups that the player has
  FIELDS(roleIcon_obj, guides)

  DataStruct::RoleType Now_Role_Type =
      DataStruct::RoleType::Role_MachineGun;  // whose page is open, or was last
  std::vector<Ref<RoleIcon>> roleicon_list;

  void Created() override { _instance = this; }
  void EnterTab(int from) override;
  void LeaveTab() override;
  bool HasNews() override { return RoleUpgradable(); }
  void SetData();
  bool RoleUpgradable() const;  // somebody can rise, or has something new to wear

 private:
  static std::vector<DataStruct::RoleType> Listed();
};
