#include "game/rewards/ItemLibraryManage.h"

#include "engine/platform/WallClock.h"
#include "engine/time/Chance.h"
#include "game/battle/CavernStageDataManage.h"
#include "game/foundation/DrawByWeight.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/store/ShovolGiftManager.h"

REGISTER(ItemLibraryManage, Component)

using DataStruct::ItemLibraryStruct;
using DataStruct::ItemLibraryType;
using DataStruct::RewardData;
using DataStruct::TaskType;

namespace {
enum Loot { Gold = 1, Gems, Shovels, Chest, Medals };
constexpr size_t kStagesForGift = 5, kStagesForChallenge = 15;

void Count(TaskType type) {
  if (TaskDataManage::_instance) TaskDataManage::_instance->CompleteTask(type, 1, 0, true);
}

void CountDig() {
  Count(TaskType::Use_Pick_Number);
  if (AchievementManager::_instance)
    AchievementManager::_instance->CompleteAchievementByType(
        DataStruct::AchievementType::Used_shovel, 1, 0, true);
}

size_t PassedStages() { return PlayerDataManage::_instance->_save_data._past_stage_list.size(); }
}  // namespace

void ItemLibraryManage::Created() {
  _instance = this;
  StartAnew();
}

void ItemLibraryManage::StartAnew() { _save_data._shovel_Gift_time = DateText(LocalNow()); }

int ItemLibraryManage::GetItemLibraryIDByType(ItemLibraryType type) {
  std::vector<int> ids, weights;
  for (const auto& [id, library] : ReadItemLibraryData::_instance->ItemLibraryList) {
    if (library.Type != type) continue;
    ids.push_back(id);
    weights.push_back(library.Weight + (type == ItemLibraryType::Shovel
                                            ? library.ADD * _save_data._shovel_library[id]
                                            : 0));
  }
  const int chosen = DrawByWeight(weights);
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

RewardData ItemLibraryManage::GetItemIDByType(ItemLibraryType type) {
  const int library = GetItemLibraryIDByType(type);
  RewardData item;
  if (type == ItemLibraryType::Shovel && FindGift(item)) return item;
  item = GetItemIDByID(library);
  if (type != ItemLibraryType::Shovel) return item;
  CountDig();
  CavernStageDataManage* challenge = CavernStageDataManage::_instance;
  if (challenge && !challenge->_save_data._is_open && PassedStages() >= kStagesForChallenge) {
    challenge->OpenCavernStage();
    return {kOpenedChallenge, item._number};
  }
  Grant(item);
  return item;
}

// Once a day a dig may turn up a gift pack instead of loot.
bool ItemLibraryManage::FindGift(RewardData& found) {
  if (_save_data._is_shovel_Gift || PassedStages() < kStagesForGift || Chance::Unit() >= 0.6f ||
      !ShovolGiftManager::_instence)
    return false;
  const int gift = ShovolGiftManager::_instence->AddShovolGift();
  if (gift == 0) return false;  // every pack is sold: dig on
  _save_data._is_shovel_Gift = true;
  SaveData(false);
  CountDig();
  found = {kShovelGift, gift};
  return true;
}

void ItemLibraryManage::Grant(const RewardData& item) {
  PlayerDataManage& player = *PlayerDataManage::_instance;
  switch (item._type) {
    case Gold:
      player.ChangeGold(item._number, false, true);
      Count(TaskType::Excavation_Gold);
      break;
    case Gems:
      player.ChangeDiamond(item._number, false, true);
      Count(TaskType::Excavation_Diamond);
      break;
    case Chest:
      ChestDataManage::_instance->AddChestByID(item._number);
      Count(TaskType::Excavation_Chest);
      if (!ChestDataManage::_instance->IsEqChest(item._number)) break;
      _save_data._shovel_eq_number++;
      Count(TaskType::Excavation_Role_Eq);
      break;
    case Medals:
      player.ChangeMilitaryExploits(item._number, true);
      break;
  }
}

void ItemLibraryManage::UpdateByDay() {
  const auto last = ParseDate(_save_data._shovel_Gift_time);
  if (!last || Midnight(LocalNow()) > Midnight(*last)) {
    _save_data._shovel_Gift_time = DateText(LocalNow());
    _save_data._is_shovel_Gift = false;
  }
  SaveData(false);
}
