/*
 * Draws in two weighted steps: first a library of the wanted type, then one item inside it. For a
 * dig the drawn library's counter starts over while the others grow, and the find is paid at once,
 * unless a gift pack or the opening of the challenge takes its place. For the other types the item
 * is just returned. The save holds the counters and the day's gift flag, which UpdateByDay clears
 * when the date changes.
 */
#include "game/rewards/ItemLibraryManage.h"

#include <algorithm>

#include "engine/platform/WallClock.h"
#include "engine/time/Chance.h"
#include "game/battle/drops/DropType.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/foundation/tables/DrawByWeight.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/Reward.h"
#include "game/store/ShovolGiftManager.h"

REGISTER(ItemLibraryManage, Component)

ItemLibraryManage::ItemLibraryManage() : SavingManager("ItemLibraryManage.json") {}

using DataStruct::ItemLibraryStruct;
using DataStruct::ItemLibraryType;
using DataStruct::RewardData;
using DataStruct::TaskType;

namespace {
constexpr size_t kStagesForGift = 5, kStagesForChallenge = 15;
constexpr float kGiftChance = 0.6f;
constexpr int kMostLoot = 1'000'000;

void Count(TaskType type) {
  if (TaskDataManage::_instance) TaskDataManage::_instance->CompleteTask(type, 1, 0, true);
}

void CountDig() {
  Count(TaskType::Use_Pick_Number);
  if (AchievementManager::_instance)
    AchievementManager::_instance->CompleteAchievementByType(
        DataStruct::AchievementType::Used_shovel, 1, 0, true);
}

}  // namespace

void ItemLibraryManage::Created() {
  _instance = this;
  StartAnew();
}

void ItemLibraryManage::StartAnew() { _save_data._shovel_Gift_time = DateText(LocalNow()); }

void ItemLibraryManage::Repair() {
  KeepKnown(_save_data, unknown_, &lItemLibrarySave::_shovel_library,
            [](int id) { return ReadItemLibraryData::_instance->ItemLibraryList.Contains(id); });
  // The cap bounds what a long passed library can add to its weight in the next draw.
  for (auto& [id, passed] : _save_data._shovel_library) passed = std::min(passed, kMostPasses);
}

int ItemLibraryManage::GetItemLibraryIDByType(ItemLibraryType type) {
  std::vector<int> ids, weights;
  for (const auto& [id, library] : ReadItemLibraryData::_instance->ItemLibraryList) {
    if (library.Type != type) continue;
    ids.push_back(id);
    // A library with weight 10 and ADD 5 that was passed over three times weighs 10 + 5 * 3 = 25.
    weights.push_back(library.Weight + (type == ItemLibraryType::Shovel
                                            ? library.ADD * _save_data._shovel_library[id]
                                            : 0));
  }
  const int chosen = DrawByWeight(weights);
  // Leaves before the counters change, so a draw without a result passes nobody over.
  if (chosen < 0) return 0;
  if (type == ItemLibraryType::Shovel) {
    for (auto& [id, passed] : _save_data._shovel_library)
      passed = id == ids[chosen] ? 0 : passed + 1;
    SaveData(false);
  }
  return ids[chosen];
}

RewardData ItemLibraryManage::GetItemIDByID(int library) const {
  const auto& items = ReadItemLibraryData::_instance->GetDataByID(library)._items_list;
  std::vector<int> weights;
  for (const auto& item : items) weights.push_back(item._weight);
  const int chosen = DrawByWeight(weights);
  return chosen < 0 ? RewardData{} : RewardData{items[chosen]._type, items[chosen]._number};
}

// The library is drawn before the gift is tried, so the counters move even on a dig that ends in a
// gift pack.
RewardData ItemLibraryManage::GetItemIDByType(ItemLibraryType type) {
  const int library = GetItemLibraryIDByType(type);
  RewardData item;
  if (type == ItemLibraryType::Shovel && FindGift(item)) return item;
  item = GetItemIDByID(library);
  if (type != ItemLibraryType::Shovel) return item;
  CountDig();
  CavernStageDataManage* challenge = CavernStageDataManage::_instance;
  if (challenge && !challenge->_save_data._is_open &&
      PassedStages().size() >= kStagesForChallenge) {
    // The drawn item is not granted here; its number goes back beside the special type.
    challenge->OpenCavernStage();
    return {kOpenedChallenge, item._number};
  }
  Grant(item);
  return item;
}

// Once a day a dig may turn up a gift pack instead of loot.
bool ItemLibraryManage::FindGift(RewardData& found) {
  // Tested from left to right: the chance, 60 in 100, is rolled just when today's gift is still
  // open and enough stages are passed.
  if (_save_data._is_shovel_Gift || PassedStages().size() < kStagesForGift ||
      Chance::Unit() >= kGiftChance || !ShovolGiftManager::_instence)
    return false;
  const int gift = ShovolGiftManager::_instence->AddShovolGift();
  // The flag stays unset, so a later dig of the same day may try again.
  if (gift == 0) return false;  // every pack is sold: dig on
  _save_data._is_shovel_Gift = true;
  SaveData(false);
  // Counted here because the caller returns at once with the gift and skips its own count.
  CountDig();
  found = {kShovelGift, gift};
  return true;
}

void ItemLibraryManage::Grant(const RewardData& item) {
  const auto kind = static_cast<DropType>(item._type);
  if (kind == DropType::SHOVEL) return;  // a dig never pays for the next one
  PayLoot(item);
  // PayLoot grants without saving, so the profile is written here.
  Player().SaveData(false);
  if (kind == DropType::GOLD) Count(TaskType::Excavation_Gold);
  if (kind == DropType::DIAMOND) Count(TaskType::Excavation_Diamond);
  if (kind != DropType::CHEST) return;
  Count(TaskType::Excavation_Chest);
  if (!ChestDataManage::_instance->IsEqChest(item._number)) return;
  _save_data._shovel_eq_number++;
  Count(TaskType::Excavation_Role_Eq);
}

void ItemLibraryManage::UpdateByDay() {
  const auto last = ParseDate(_save_data._shovel_Gift_time);
  // Compares calendar days, not elapsed hours: 23:50 and 00:10 are two days. A date that can't be
  // read counts as a new day.
  if (!last || Midnight(LocalNow()) != Midnight(*last)) {
    _save_data._shovel_Gift_time = DateText(LocalNow());
    _save_data._is_shovel_Gift = false;
  }
  SaveData(false);
}

void PayLoot(const RewardData& item) {
  const Reward reward = FromLoot(item);
  if (reward.kind == RewardKind::Guides) return;  // they are picked up in battle only
  Grant(reward, {.save = false});
}

bool IsLoot(const RewardData& item) {
  const Reward reward = FromLoot(item);
  // A chest is checked by its id against the table; the limit on the amount holds for the other
  // kinds.
  if (reward.kind == RewardKind::Chest)
    return ReadChestData::_instance->ChestDataList.Contains(reward.id);
  return reward.kind != RewardKind::None && item._number <= kMostLoot;
}
