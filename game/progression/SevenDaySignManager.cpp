/*
 * Keeps the round of seven daily gifts: how many were taken, and on which date the last one was.
 * signTime is both the count and the index of the next gift in kGifts. DayIsSign has to be asked
 * before Sign, since Sign does not look at the date and only DayIsSign starts a new round.
 */
#include "game/progression/SevenDaySignManager.h"

#include "engine/platform/Log.h"
#include "engine/platform/WallClock.h"
#include "game/foundation/tables/ReadGiftPackage.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/Reward.h"
#include "game/services/SdkHolder.h"

REGISTER(SevenDaySignManager, Component)

SevenDaySignManager::SevenDaySignManager() : SavingManager("SevenDaySignManager.json") {}

using enum DataStruct::GiftType;
// Entry 0 is day 1. The length of seven is also written out in DayIsSign and Init, so a longer
// round has to change there too.
const std::array<DataStruct::GiftGoods::Entry, 7> SevenDaySignManager::kGifts{
    {{Gold, {10000}},
     {Dimond, {50}},
     {Exp, {600}},
     {Chest3031, {1, 3031}},
     {Shovel, {5}},
     {EquipBox, {1, 4003}},
     {AdvanceBook, {5}}}};

void SevenDaySignManager::Repair() {
  constexpr int kDays = std::size(kGifts);
  KeepIf(_save_data.signDic, [](int day) { return day >= 1 && day <= kDays; });
  _save_data.signTime = std::min(_save_data.signTime, kDays);
  std::string& last = _save_data.lastSignTime;
  if (last.empty() || ParseDate(last)) return;
  Warn("SevenDaySignManager", "'{}' is no date: no gift counts as taken today", last);
  last.clear();
}

bool SevenDaySignManager::IsOffered() {
  constexpr size_t kFirstStages = 3;
  return SdkHolder::IsChiese() && PassedStages().size() >= kFirstStages;
}

// Not a mere question: with seven gifts taken and the last on an earlier day, it resets the round
// and saves. On the day of the seventh gift it returns before that, so the seven ticks stay until
// the next day.
bool SevenDaySignManager::DayIsSign() {
  const auto last = ParseDate(_save_data.lastSignTime);
  if (last && DayOf(*last).day() == DayOf(LocalNow()).day() &&
      DayOf(*last).month() == DayOf(LocalNow()).month())
    return true;
  if (_save_data.signTime > 6) Init();
  return false;
}

void SevenDaySignManager::Sign() {
  if (_save_data.signTime < std::ssize(kGifts)) {
    // The gift is read before the count moves: with signTime at 2 this pays kGifts[2], 600
    // experience, and then day 3 is marked.
    const auto& [kind, good] = kGifts[_save_data.signTime];
    Grant(FromGift(kind, good));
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
