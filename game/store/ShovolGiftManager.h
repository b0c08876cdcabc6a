// Gift packs that turn up while digging, on offer for an hour. Which one depends on how much the
// player spends.
#pragma once
#include <chrono>

#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/ReadGiftPackage.h"

struct ShovolGiftData {
  int id = 0;
  std::optional<std::string> startTime, endTime;
  bool is_buy = false;   // since it was last offered
  bool is_show = false;  // on offer
  FIELDS(id, startTime, endTime, is_buy, is_show)
  std::chrono::milliseconds GetTime() const;  // left; negative when it has run out
  void SetBuy();                              // takes it off when its time has run out
};

class ShovolGiftManager : public SavingManager<List<ShovolGiftData>> {
 public:
  static inline Ref<ShovolGiftManager> _instence;

  ShovolGiftManager();
  void Created() override { _instence = this; }
  void Started() override { LoadingData(); }
  void Init();
  void TranslateInit();  // rows that are new in the table
  int AddShovolGift();   // the gift that is now on offer; 0: none
  ShovolGiftData* GetShovolGift();
  void BuyGift(int id);
  void BuyGiftTest(int id);

 protected:
  void StartAnew() override { Init(); }
  void Repair() override;
  void Complete(bool) override { TranslateInit(); }

 private:
  void FollowClock();  // it may have been set back
  ShovolGiftData* Find(int id);
  int ChooseGift();
};
