#include "game/progression/SevenDaySignManager.h"

#include "engine/platform/WallClock.h"
#include "game/rewards/Reward.h"

REGISTER(SevenDaySignManager, Component)

SevenDaySignManager::SevenDaySignManager() : SavingManager("SevenDaySignManager.json") {}

namespace {
using enum RewardKind;
constexpr Reward kGifts[] = {{Gold, 0, 10000}, {Gems, 0, 50}, {Experience, 0, 600}, {Chest, 3031},
                             {Shovels, 0, 5},  {Chest, 4003}, {Guides, 0, 5}};
}  // namespace

void SevenDaySignManager::Repair() {
  constexpr int kDays = std::size(kGifts);
  KeepIf(_save_data.signDic, [](int day) { return day >= 1 && day <= kDays; });
  _save_data.signTime = std::min(_save_data.signTime, kDays);
}

bool SevenDaySignManager::DayIsSign() {
  const auto last = ParseDate(_save_data.lastSignTime);
  if (last && DayOf(*last).day() == DayOf(LocalNow()).day() &&
      DayOf(*last).month() == DayOf(LocalNow()).month())
    return true;
  if (_save_data.signTime > 6) Init();
  return false;
}

void SevenDaySignManager::Sign() {
  if (_save_data.signTime < static_cast<int>(std::size(kGifts))) Grant(kGifts[_save_data.signTime]);
  _save_data.lastSignTime = DateText(LocalNow());
  _save_data.signDic[++_save_data.signTime] = true;
  SaveData(false);
}

void SevenDaySignManager::Init() {
  _save_data = {};
  for (int day = 1; day <= 7; day++) _save_data.signDic[day] = false;
  SaveData(false);
}
