// The pack that ends all ads, and the gift it brings every day.
#pragma once
#include "engine/platform/WallClock.h"
#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/ReadGiftPackage.h"

struct AdGiftSaveData {
  bool isBuyAdGift = false;
  bool isRecive = false;  // on the day of lastTime
  std::string lastTime;
  FIELDS(isBuyAdGift, isRecive, lastTime)
};

class AdGiftDataManager : public SavingManager<AdGiftSaveData> {
 public:
  static inline Ref<AdGiftDataManager> _instence;

  AdGiftDataManager();
  void Created() override { _instence = this; }
  void Started() override { LoadingData(); }
  void Init();
  DateTime OpenLayerTime() const { return openTime; }
  void SetOpenLayerTime(DateTime time) { openTime = time; }  // right before a claim
  bool IsBuyAdGift() const { return _save_data.isBuyAdGift; }
  void SetIsBuyAdGift(bool owned);
  void BuyGift() { SetIsBuyAdGift(true); }
  static DataStruct::GiftGoods DayGift();
  bool IsShowDayGift() const;
  void GetRewardDayGift(bool isBack);

 protected:
  void StartAnew() override { Init(); }

 private:
  DateTime openTime{};  // of the claim
};

inline bool OwnsNoAds() {
  const AdGiftDataManager* pack = AdGiftDataManager::_instence;
  return pack && pack->IsBuyAdGift();
}
