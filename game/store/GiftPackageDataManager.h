// The shop's gift packs: three that come once, one after the other, then a weekly offer that
// changes between two contents from day to day.
#pragma once
#include <chrono>

#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/ReadGiftPackage.h"

struct GiftSaveData {
  int id = 0;  // 1 to 5, also the gift row of its contents
  std::optional<std::string> startTime, endTime;
  bool is_buy = false;           // done for now: bought, or its time ran out
  bool is_showRedPoint = false;  // not looked at yet
  bool hasRunOut = false;        // by the clock, which may have been wrong
  FIELDS(id, startTime, endTime, is_buy, is_showRedPoint, hasRunOut)

  using Span = std::chrono::milliseconds;
  Span GetTime();       // left; when it has run out the windows after it move up
  Span GetShownTime();  // the same; of the weekly offer, until its other contents take over
  bool SetBuy();        // true: it had run out
  void SetRedPointTrue();
};

class GiftPackageDataManager : public SavingManager<List<GiftSaveData>> {
 public:
  static inline Ref<GiftPackageDataManager> _instence;

  GiftPackageDataManager();
  void Created() override { _instence = this; }
  void Started() override { LoadingData(); }
  void LoadingData();
  using SavingManager::LoadingData;
  void Init();
  GiftSaveData* GetShowGift();  // on offer now, or none
  void RefreshInit();           // the packs that are not done follow each other from now on
  void RefreshSuperGift();
  DataStruct::GiftGoods BuyGiftPackage(int id);  // as GrantGift answers
  void BuyGiftPackageTest(int id);

 protected:
  void StartAnew() override { Init(); }
  void Repair() override;
  void Complete(bool fromCloud) override;

 private:
  void FollowClock();  // it may have been wrong
};
