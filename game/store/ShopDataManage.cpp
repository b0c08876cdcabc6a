#include "game/store/ShopDataManage.h"

#include <algorithm>

#include "engine/platform/WallClock.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/ItemLibraryManage.h"

REGISTER(ShopDataManage, Component)

ShopDataManage::ShopDataManage() : SavingManager("ShopDataManage.json") {}

using namespace std::chrono_literals;
using DataStruct::ItemLibraryType;

namespace {
constexpr std::chrono::minutes kWaits[] = {10min, 30min, 60min};

ShopDataManage::Span TimeTo(const std::string& date) {
  const UtcTime then = ParseMoment(date).value_or(UtcNow());
  return std::max<ShopDataManage::Span>(then - UtcNow(), 0ms);
}
}  // namespace

void ShopDataManage::Repair() {
  KeepIf(_save_data._reward_list, IsLoot);
  BringBack(_save_data._day_time, EndOfToday() + 48h);  // as the day itself comes back
}

void ShopDataManage::UpdateByDay() {
  _save_data._day_time = DateText(EndOfToday());
  _save_data._receive_time = DateText(UtcNow());
  _save_data._receive_number = 0;
  _save_data._reward_list.clear();
  for (ItemLibraryType gift : {ItemLibraryType::DayGift_day_1, ItemLibraryType::DayGift_day_2,
                               ItemLibraryType::DayGift_day_3, ItemLibraryType::DayGift_day_4})
    _save_data._reward_list.Add(ItemLibraryManage::_instance->GetItemIDByType(gift));
  SaveData(false);
}

void ShopDataManage::ReceiveReward() {
  const int taken = _save_data._receive_number;
  if (taken >= _save_data._reward_list.Count()) return;
  PayLoot(_save_data._reward_list[taken]);
  PlayerDataManage::_instance->SaveData(false);
  _save_data._receive_number++;
  if (taken < static_cast<int>(std::size(kWaits)))
    _save_data._receive_time = DateText(UtcNow() + kWaits[taken]);
  SaveData(false);
}

void ShopDataManage::ExpediteAD(double minutes) {
  const auto earlier =
      std::chrono::duration_cast<Span>(std::chrono::duration<double, std::ratio<60>>(minutes));
  _save_data._receive_time =
      DateText(ParseMoment(_save_data._receive_time).value_or(UtcNow()) - earlier);
}

ShopDataManage::Span ShopDataManage::GetReceiveBySurplus() const {
  const Span left = TimeTo(_save_data._receive_time);
  const int last = std::clamp(_save_data._receive_number, 1, int(std::size(kWaits))) - 1;
  return left > kWaits[last] ? 0ms : left;  // the clock was set back
}
ShopDataManage::Span ShopDataManage::GetDayBySurplus() const {
  return TimeTo(_save_data._day_time);
}
