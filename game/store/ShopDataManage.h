// The shop's four gifts of the day. The first can be taken at once, the others after 10, 30 and 60
// minutes; a video shortens the wait.
#pragma once
#include <chrono>

#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/RewardData.h"

struct ShopDayGift {
  std::string _day_time;      // the midnight that ends them
  std::string _receive_time;  // from when on the next can be taken
  List<DataStruct::RewardData> _reward_list;
  int _receive_number = 0;  // taken today
  FIELDS(_day_time, _receive_time, _reward_list, _receive_number)
};

class ShopDataManage : public SavingManager<ShopDayGift> {
 public:
  using Span = std::chrono::milliseconds;
  static inline Ref<ShopDataManage> _instance;

  ShopDataManage();
  void Created() override { _instance = this; }
  void Started() override { LoadingData(); }
  void UpdateByDay();
  void ReceiveReward();
  void ExpediteAD(double minutes);  // the caller saves
  Span GetReceiveBySurplus() const;
  Span GetDayBySurplus() const;

 protected:
  void StartAnew() override { UpdateByDay(); }
  void Repair() override;
};
