// The hero tab: every hero hangs as a pack on the wall. The packs exist only while the tab is shown
// and are made anew after every step of a hero, so that none of them is ever out of date.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/menus/heroes/RoleStruct.h"

class RoleIcon;
struct RolesDataSave;

class RoleControl : public Component {
 public:
  static inline Ref<RoleControl> _instance;

  // set in the scene file
  Ref<SceneObject> roleIcon_obj, roleIcon_parent;  // template of the cards, and where they hang
  FIELDS(roleIcon_obj, roleIcon_parent)

  // whose page is open, or was last
  DataStruct::RoleType Now_Role_Type = DataStruct::RoleType::Role_MachineGun;
  bool is_RolePlane = false, is_RoleDetailsPlane = false;  // the cards are shown; a hero's page is
  std::vector<Ref<RoleIcon>> roleicon_list;
  std::vector<RoleStruct> roleStructs;  // in the order of the cards

  void Created() override { _instance = this; }
  void Started() override;

  void OpenRolePlane();
  void CloseRolePlane();
  void PassBy();  // seen for a moment, on the way to another tab
  void OpenRoleDetailsPlane();
  void SetData();
  void UpdateRoleIcon();        // in another language
  bool RoleUpgradable() const;  // somebody can rise, or has something new to wear
  RoleStruct AddRoleData(const DataStruct::RolesStruct& row, const RolesDataSave& saved);

 private:
  void AddIfKnown(DataStruct::RoleType hero);
  void DestroyRoleIcon();
};
