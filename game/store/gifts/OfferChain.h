// What the menu shows by itself when it first opens, one card after the other: the day's sign-in,
// the day's gift of the no-ads pack, a present that is owed, a reminder of what is on offer. What
// was received on a card brings the next one.
#pragma once
#include "engine/object/Component.h"

class OfferChain : public Component {
 public:
  static inline Ref<OfferChain> _instance;

  void Created() override { _instance = this; }
  void Started() override;
  void Begin();  // the map opens, and not after a battle, or with a new day
  static bool IsAnyOn();

 private:
  void ThreeStagePop();
  void GoOn();
  void OfferFirst();
  static void OfferPacks();
};
