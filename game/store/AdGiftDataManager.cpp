#include "game/store/AdGiftDataManager.h"

#include "game/profile/PlayerDataManage.h"

REGISTER(AdGiftDataManager, Component)

AdGiftDataManager::AdGiftDataManager() : SavingManager("AdGiftDataManager.json") {}

void AdGiftDataManager::Init() {
  _save_data = {};
  SaveData(false);
}

void AdGiftDataManager::SetIsBuyAdGift(bool owned) {
  _save_data.isBuyAdGift = owned;
  SaveData(false);
}

bool AdGiftDataManager::IsShowDayGift() const {
  if (!_save_data.isBuyAdGift) return false;
  const auto last = ParseDate(_save_data.lastTime);
  return !last || DayOf(*last) != DayOf(LocalNow()) || !_save_data.isRecive;
}

void AdGiftDataManager::GetRewardDayGift(bool isBack) {
  PlayerDataManage& player = *PlayerDataManage::_instance;
  player.ChangeGold(kDailyGold, false, true);
  player.ChangeDiamond(kDailyGems, false, true);
  player.ChangeShovel(kDailyShovels, false, true);
  _save_data.lastTime = DateText(openTime);
  if (isBack || DayOf(openTime) == DayOf(LocalNow())) _save_data.isRecive = true;
  SaveData(false);
}
