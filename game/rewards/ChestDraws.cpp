// What is in a chest, drawn when it is opened: only what the player can still use.
#include <algorithm>
#include <bit>

#include "engine/time/Chance.h"
#include "game/foundation/tables/ReadChestData.h"
#include "game/foundation/tables/ReadRoleEqData.h"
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

std::vector<ChestReward> Candidates(const ChestStruct& chest, auto isOfUse) {
  std::vector<ChestReward> candidates;
  for (const ChestReward& one : chest._reward_list)
    if (one._weight > 0 && isOfUse(one._id)) candidates.push_back(one);
  return candidates;
}

std::vector<ChestReward> HeroesIn(const ChestStruct& chest) {
  return Candidates(chest, [&](int hero) {
    return chest.Type != ChestType::CHEST_PIECE ||
           Heroes().CardsOfUse(static_cast<RoleType>(hero)) > 0;
  });
}

std::vector<ChestReward> PiecesIn(const ChestStruct& chest) {
  return Candidates(chest, [](int piece) {
    return Heroes().IsGetRoleEq(piece) &&
           Heroes().IsRoleUnLock(ReadRoleEqData::_instance->GetDataByID(piece).Role_Type);
  });
}

}  // namespace

std::vector<int> ChestStruct::GetRoleIDFragment() const {
  std::vector<ChestReward> candidates = HeroesIn(*this);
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
  const std::vector<ChestReward> candidates = PiecesIn(*this);
  return candidates.empty() ? kNothingDrawn : candidates[Draw(candidates)]._id;
}

// Nobody is picked twice, so the weights alone do not tell how often heroes are: this follows every
// way to pick them. Bit i of `picked` is candidate i.
std::vector<ChestStruct::Share> ChestStruct::Shares() const {
  const bool isGear = Type == ChestType::ROLE_EQ;
  const std::vector<ChestReward> candidates = isGear ? PiecesIn(*this) : HeroesIn(*this);
  const double sum = SumOf(candidates);
  std::vector<Share> shares;
  for (const ChestReward& one : candidates)
    shares.push_back({one._id, isGear ? one._weight / sum : 0});
  if (isGear || candidates.empty()) return shares;
  const int picks = std::min(PeopleNumber, static_cast<int>(candidates.size()));
  std::vector<double> chances(size_t{1} << candidates.size());
  chances[0] = 1;
  for (size_t picked = 0; picked < chances.size(); picked++) {
    if (chances[picked] == 0) continue;
    const bool isFull = std::popcount(picked) == picks;
    double left = sum;
    for (size_t i = 0; i < shares.size(); i++)
      if (picked >> i & 1) {
        left -= candidates[i]._weight;
        if (isFull) shares[i].part += chances[picked] / picks;
      }
    for (size_t i = 0; i < shares.size() && !isFull; i++)
      if (!(picked >> i & 1))
        chances[picked | size_t{1} << i] += chances[picked] * candidates[i]._weight / left;
  }
  return shares;
}

}  // namespace DataStruct
