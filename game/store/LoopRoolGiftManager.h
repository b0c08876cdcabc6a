// A hero's offer that comes back: a day on show, a day's pause, and the other hero if both wait.
#pragma once
#include "game/foundation/saves/SavingManager.h"

struct LoopRollGiftDataManager {
  std::string beginTime, hideTime, exchangeTime;
  List<int> needGift;  // waiting, in the order they came
  int localGift = 0;   // of the present window
  bool isBuy = false;
  FIELDS(beginTime, hideTime, exchangeTime, needGift, localGift, isBuy)
};

class LoopRoolGiftManager : public SavingManager<LoopRollGiftDataManager> {
 public:
  static constexpr int kSniper = 1, kNinja = 2;
  static inline Ref<LoopRoolGiftManager> _instence;

  LoopRoolGiftManager();
  void Created() override { _instence = this; }
  void Started() override { LoadingData(); }
  void Init();
  void RefreshTime();
  void AddShowGift(int dex);
  int isShowGift();         // on offer now; 0: none
  double ShowTime() const;  // seconds left of the day on show
  void BuyGift(int gift);   // it waits no longer

 protected:
  void StartAnew() override { Init(); }
  void Repair() override;

 private:
  void FollowClock();  // it may have been set back
  bool MayOffer(int dex) const;
};
