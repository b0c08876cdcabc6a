#include "game/store/AdGiftDataManager.h"

#include "game/progression/TaskDataManage.h"
#include "game/rewards/Reward.h"

REGISTER(AdGiftDataManager, Component)

AdGiftDataManager::AdGiftDataManager() : SavingManager("AdGiftDataManager.json") {}

void AdGiftDataManager::Init() {
  _save_data = {};
  SaveData(false);
}

void AdGiftDataManager::SetIsBuyAdGift(bool owned) {
  _save_data.isBuyAdGift = owned;
  SaveData(false);
  if (owned && TaskDataManage::_instance) TaskDataManage::_instance->AskForNoVideos();
}

DataStruct::GiftGoods AdGiftDataManager::DayGift() {
  using enum DataStruct::GiftType;
  DataStruct::GiftGoods gift;
  gift[Gold] = {8000};
  gift[Dimond] = {50};
  gift[Shovel] = {2};
  return gift;
}

bool AdGiftDataManager::IsShowDayGift() const {
  if (!_save_data.isBuyAdGift) return false;
  const auto last = ParseDate(_save_data.lastTime);
  return !last || DayOf(*last) != DayOf(LocalNow()) || !_save_data.isRecive;
}

void AdGiftDataManager::GetRewardDayGift(bool isBack) {
  for (const auto& [kind, good] : DayGift()) Grant(FromGift(kind, good), {.teachesDigging = false});
  _save_data.lastTime = DateText(openTime);
  if (isBack || DayOf(openTime) == DayOf(LocalNow())) _save_data.isRecive = true;
  SaveData(false);
}
