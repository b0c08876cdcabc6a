#include "game/progression/SevenDaySignManager.h"

#include "engine/platform/WallClock.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/ChestDataManage.h"

REGISTER(SevenDaySignManager, Component)

bool SevenDaySignManager::DayIsSign() {
  const auto last = ParseDate(_save_data.lastSignTime);
  if (last && DayOf(*last).day() == DayOf(LocalNow()).day() &&
      DayOf(*last).month() == DayOf(LocalNow()).month())
    return true;
  if (_save_data.signTime > 6) Init();
  return false;
}

void SevenDaySignManager::Sign() {
  PlayerDataManage& player = *PlayerDataManage::_instance;
  switch (_save_data.signTime + 1) {
    case 1:
      player.ChangeGold(10000, false, true);
      break;
    case 2:
      player.ChangeDiamond(50, false, true);
      break;
    case 3:
      player.ChangeUserExp(600, false);
      break;
    case 4:
      ChestDataManage::_instance->AddChestByID(3031);
      break;
    case 5:
      player.ChangeShovel(5, true, true);
      break;
    case 6:
      ChestDataManage::_instance->AddChestByID(4003);
      break;
    case 7:
      player.ChangeTacticalGuide(5, true);
      break;
  }
  _save_data.lastSignTime = DateText(LocalNow());
  _save_data.signDic[++_save_data.signTime] = true;
  SaveData(false);
}

void SevenDaySignManager::Init() {
  _save_data = {};
  for (int day = 1; day <= 7; day++) _save_data.signDic[day] = false;
  SaveData(false);
}
