// Seven gifts for seven days with a visit; they need not follow each other.
#pragma once
#include <array>

#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/ReadGiftPackage.h"

struct SevenDaySignSaveData {
  std::string lastSignTime;  // local; empty before the first gift of a round
  Map<int, bool> signDic;    // days 1 to 7
  int signTime = 0;          // gifts taken in this round
  FIELDS(lastSignTime, signDic, signTime)
};

class SevenDaySignManager : public SavingManager<SevenDaySignSaveData> {
 public:
  static inline Ref<SevenDaySignManager> _instence;
  static const std::array<DataStruct::GiftGoods::Entry, 7> kGifts;  // day by day

  SevenDaySignManager();
  void Created() override { _instence = this; }
  void Started() override { LoadingData(); }
  static bool IsOffered();  // in the Chinese edition, after the first stages
  bool DayIsSign();         // taken today already; begins a new round on the day after the seventh
  void Sign();              // the next gift
  void Init();

 protected:
  void StartAnew() override { Init(); }
  void Repair() override;
};
