// The two popups of limited offers. One opens by itself when the player runs short of something or
// gets somewhere, and by a button for each of its four kinds; the other is a sale that is there for
// all.
#pragma once
#include "game/profile/PlayerDataManage.h"
#include "game/services/SdkBase.h"
#include "game/store/offers/LimitedOffers.h"

class NewLimitedGiftPackControl : public LimitedOffers {
 public:
  static inline Ref<NewLimitedGiftPackControl> _instance;
  OPERATIONS(OpenPlane)

  void Created() override { _instance = this; }
  void Started() override;
  void OpenPlane(LimitGiftPackType type) { Open(type, false); }  // a button beside the map
  bool hasComeUp = false;                                        // since the menu opened

 private:
  void ShowNews();
  bool hasNews_ = false;
};

class LimitedGiftPackControl : public LimitedOffers {
 public:
  static inline Ref<LimitedGiftPackControl> _instance;
  OPERATIONS(OpenPlane)

  LimitedGiftPackControl();
  void Created() override { _instance = this; }
  void Started() override;
  void OpenPlane() { Open(firstKind, false); }
  // Gems for what was bought before the game's present prices, once.
  void DoubleBack();
  void PayBack(const SdkLabels& orders);  // by order: "Unix seconds|price"
};
