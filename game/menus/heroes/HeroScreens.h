// What the hero tab, a hero's page and their cards all ask.
#pragma once
#include <algorithm>

#include "engine/platform/Device.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/menus/heroes/RoleControl.h"
#include "game/profile/RolesDataManage.h"

namespace hero_screens {

inline DataStruct::RoleType Hero() { return RoleControl::_instance->Now_Role_Type; }
inline const DataStruct::RolesStruct& Row() { return Heroes().GetRoleStaticData(Hero()); }

// All that a hero can wear; the piece of his skill comes last.
inline std::vector<int> EquipmentOf(const DataStruct::RolesStruct& row) {
  std::vector<int> pieces(row._common_eq_list.begin(), row._common_eq_list.end());
  if (row.Skill_Eq > 0) pieces.push_back(row.Skill_Eq);
  return pieces;
}

inline bool CanPayNextStep(DataStruct::RoleType hero) {
  return Heroes().IsEnoughGold(hero) && Heroes().IsEnoughDiamond(hero) &&
         Heroes().IsEnoughFragment(hero) && Heroes().IsEnoughTacticalGuide(hero);
}

}  // namespace hero_screens
