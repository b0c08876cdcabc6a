// What is in a chest, drawn when it is opened: only what the player can still use.
#include <algorithm>

#include "engine/time/Chance.h"
#include "game/foundation/tables/ReadChestData.h"
#include "game/foundation/tables/ReadRoleEqData.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/profile/RolesDataManage.h"

namespace DataStruct {
namespace {

int SumOf(const std::vector<ChestReward>& candidates) {
  int sum = 0;
  for (const ChestReward& one : candidates) sum += one._weight;
  return sum;
}

// The first whose weight is greater than what is left of the draw.
size_t Draw(const std::vector<ChestReward>& candidates) {
  int rest = Chance::Int(0, SumOf(candidates));
  for (size_t i = 0; i < candidates.size(); i++) {
    if (candidates[i]._weight > rest) return i;
    rest -= candidates[i]._weight;
  }
  return candidates.size() - 1;
}

bool MayUseCards(RoleType type) {
  const RolesDataManage& heroes = Heroes();
  const RolesDataSave* hero = heroes.GetRoleDataByType(type);
  if (!hero || heroes.IsRoleMaxLevel(type)) return false;
  if (hero->_role_level < 1 && heroes.GetRoleStaticData(type).Unlook_Type == 1) return false;
  return ReadRolesData::_instance->GetNeedFragmentByMax(type, hero->_role_level, hero->_role_rank) >
         hero->_role_fragment;
}

}  // namespace

std::vector<int> ChestStruct::GetRoleIDFragment() const {
  std::vector<ChestReward> candidates;
  for (const ChestReward& one : _reward_list)
    if (one._weight > 0 &&
        (Type != ChestType::CHEST_PIECE || MayUseCards(static_cast<RoleType>(one._id))))
      candidates.push_back(one);
  if (candidates.empty()) return {kNothingDrawn};
  std::vector<int> picked;
  for (int i = 0; i < PeopleNumber && !candidates.empty(); i++) {  // each hero once
    const size_t chosen = Draw(candidates);
    picked.push_back(candidates[chosen]._id);
    candidates.erase(candidates.begin() + static_cast<long>(chosen));
  }
  std::vector<int> fragments;
  if (picked.empty()) return fragments;
  for (int left = Chance::Int(min_number, max_number); left > 0; left--)
    fragments.push_back(Chance::Pick(picked));
  return fragments;
}

int ChestStruct::GetRoleFragment() const {
  std::vector<ChestReward> candidates;
  for (const ChestReward& one : _reward_list) {
    const RoleType owner = ReadRoleEqData::_instance->GetDataByID(one._id).Role_Type;
    if (one._weight > 0 && Heroes().IsGetRoleEq(one._id) && Heroes().IsRoleUnLock(owner))
      candidates.push_back(one);
  }
  return candidates.empty() ? kNothingDrawn : candidates[Draw(candidates)]._id;
}

}  // namespace DataStruct
