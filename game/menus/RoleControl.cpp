/*
 * Keeps the wall of hero cards in step with the profile and tells whether something there can be
 * improved. EnterTab() calls SetData(), which takes the heroes from Listed(), makes the cards
 * still lacking and fills them in the same order. RoleUpgradable() asks the profile alone, so it
 * does not need the wall to have been built.
 */
#include "game/menus/RoleControl.h"

#include "engine/object/World.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/ToolControler.h"
#include "game/menus/RoleDetails.h"
#include "game/menus/RoleIcon.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"

REGISTER(RoleControl, TabPage)

using DataStruct::RoleType;

// Nine hang there from the start; the others join when they are won.
std::vector<RoleType> RoleControl::Listed() {
  // None of these nine may count as hidden, or the loop below would list him a second time once he
  // has a level.
  std::vector<RoleType> heroes = {
      RoleType::Role_MachineGun, RoleType::Role_Shotgun, RoleType::Role_Medic,
      RoleType::Role_Engineer,   RoleType::Role_Player,  RoleType::Role_Rocketeer,
      RoleType::Role_Cook,       RoleType::Role_Scout,   RoleType::Role_Hunter};
  const RolesDataManage& manager = *RolesDataManage::_instance;
  for (const RolesDataSave& hero : manager._save_data)
    if (manager.IsRoleHide(hero._role_type) && hero._role_level >= 1)
      heroes.push_back(hero._role_type);
  return heroes;
}

void RoleControl::EnterTab(int from) {
  // Coming from tab 1, a wall that has cards stays as it is, without new data or swinging. An
  // empty one is still built.
  if (from == 1 && !roleicon_list.empty()) return;
  SetData();
  // The second argument grows by 0.04 a card, from 0 for the first to 0.32 for the ninth.
  for (size_t i = 0; i < roleicon_list.size(); i++)
    Swing(roleicon_list[i]->object, 0.04f * static_cast<float>(i));
}

void RoleControl::LeaveTab() {
  // The details page may not exist yet.
  if (RoleDetails::_instence) RoleDetails::_instence->CloseRoleDetailsPlane();
}

void RoleControl::SetData() {
  const std::vector<RoleType> heroes = Listed();
  // Cards are added but not removed, so card i belongs to hero i of the list and may show someone
  // else after the next call.
  while (roleicon_list.size() < heroes.size()) {
    SceneObject* card = World::Instantiate(roleIcon_obj, roleIcon_obj->Parent());
    card->Show(true);
    roleicon_list.push_back(card->Get<RoleIcon>());
  }
  for (size_t i = 0; i < heroes.size(); i++) roleicon_list[i]->SetData(heroes[i]);
  guides->SetText(ToolControler::UnitConversion(
      static_cast<float>(PlayerDataManage::_instance->GetTacticalGuideNumber())));
}

bool RoleControl::RoleUpgradable() const {
  // Anything in this list is enough for a yes, before the cost of a hero is looked at.
  if (!PlayerDataManage::_instance->NoSeeEq().empty()) return true;
  const RolesDataManage& heroes = *RolesDataManage::_instance;
  for (RoleType hero : heroes.GetUnlockRole(0))
    if (heroes.IsEnoughGold(hero) && heroes.IsEnoughDiamond(hero) &&
        heroes.IsEnoughFragment(hero) && heroes.IsEnoughTacticalGuide(hero))
      return !(heroes.GetRoleDataByType(hero)->_role_rank >= 1 && heroes.IsRoleMaxLevel(hero));
  return false;
}
