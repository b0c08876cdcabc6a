#include "game/menus/heroes/RoleControl.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/ui/Motion.h"
#include "game/foundation/tables/ReadRoleEqData.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/menus/heroes/HeroScreens.h"
#include "game/menus/heroes/RoleDetails.h"
#include "game/menus/heroes/RoleIcon.h"
#include "game/menus/heroes/RoleQualityControl.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(RoleControl, Component)

using DataStruct::RoleType;
using namespace hero_screens;

namespace {
constexpr float kSwingsApart = 0.04f, kSlidesAway = 0.6f;  // seconds
}  // namespace

void RoleControl::Started() {
  ReadTextConfig::languageChanged.Add(this, &RoleControl::UpdateRoleIcon);
}

void RoleControl::OpenRolePlane() {
  if (is_RolePlane) return;
  SetData();
  is_RolePlane = true;
  for (size_t i = 0; i < roleicon_list.size(); i++)
    Swing(roleicon_list[i]->object, kSwingsApart * static_cast<float>(i));
}

void RoleControl::CloseRolePlane() {
  if (!is_RolePlane) return;
  if (is_RoleDetailsPlane) RoleDetails::_instance->PutAway();
  is_RolePlane = false;
  CallLater(&RoleControl::DestroyRoleIcon, kSlidesAway);  // when nobody sees them go
}

void RoleControl::PassBy() {
  if (is_RolePlane) return;
  SetData();
  CallLater(&RoleControl::DestroyRoleIcon, kSlidesAway);
}

void RoleControl::OpenRoleDetailsPlane() {
  if (is_RolePlane && !is_RoleDetailsPlane) RoleDetails::_instance->OpenRoleDetailsPlane();
}

void RoleControl::SetData() {
  DestroyRoleIcon();
  roleStructs.clear();
  for (RoleType hero : ReadRolesData::_instance->GetJoining()) AddIfKnown(hero);
  for (const RolesDataSave& hero : Heroes()._save_data) {
    if (!Heroes().IsRoleHide(hero._role_type) || (hero._role_level < 1 && !Heroes().test)) continue;
    Debug("RoleControl", "角色解锁：{}", static_cast<int>(hero._role_type));
    AddIfKnown(hero._role_type);
  }
  for (const RoleStruct& hero : roleStructs) {
    SceneObject* card = World::Instantiate(roleIcon_obj, roleIcon_parent);
    card->Show(true);
    roleicon_list.push_back(card->Get<RoleIcon>());
    roleicon_list.back()->SetData(hero);
  }
  RoleQualityControl::_instance->SetData();
}

void RoleControl::AddIfKnown(RoleType hero) {
  const RolesDataSave* saved = Heroes().GetRoleDataByType(hero);
  const DataStruct::RolesStruct& row = Heroes().GetRoleStaticData(hero);
  if (saved && row.Type == hero)
    AddRoleData(row, *saved);
  else
    Error("RoleControl", "hero {} is left out: he has no {}", static_cast<int>(hero),
          saved ? "row" : "record");
}

RoleStruct RoleControl::AddRoleData(const DataStruct::RolesStruct& row,
                                    const RolesDataSave& saved) {
  return roleStructs.emplace_back(RoleStruct{.role_type = row.Type,
                                             .role_level = saved._role_level,
                                             .role_quality = row.Rarity,
                                             .role_fragment_Have = saved._role_fragment,
                                             .role_fragment_Need = row.PieceNumber,
                                             .role_rank = saved._role_rank,
                                             ._role_eq = saved._role_eq,
                                             .unlock_level = row.Unlook_Level});
}

void RoleControl::DestroyRoleIcon() {
  CancelCalls(&RoleControl::DestroyRoleIcon);
  for (const Ref<RoleIcon>& card : roleicon_list) World::Destroy(card->object);
  roleicon_list.clear();
}

void RoleControl::UpdateRoleIcon() {
  for (size_t i = 0; i < roleicon_list.size(); i++) roleicon_list[i]->SetData(roleStructs[i]);
  RoleQualityControl::_instance->SetData();
}

bool RoleControl::RoleUpgradable() const {
  for (int piece : Player().NoSeeEq())
    if (ReadRoleEqData::_instance->RoleEqDataList.Contains(piece)) return true;
  return std::ranges::any_of(Heroes().GetUnlockRole(), [](RoleType hero) {
    const bool isFinished =
        Heroes().GetRoleDataByType(hero)->_role_rank >= 1 && Heroes().IsRoleMaxLevel(hero);
    return !isFinished && CanPayNextStep(hero);
  });
}
