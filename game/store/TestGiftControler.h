// Twelve gifts of the table for sale at any time, without the offers that usually bring them. Only
// the developer panel leads here.
#pragma once
#include <vector>

#include "game/foundation/ui/UIBase.h"

class Button;
class GiftPackageUnit;
class Text;

class TestGiftControler : public UIBase {
 public:
  static inline Ref<TestGiftControler> _instence;

  // set in the scene file
  std::vector<Ref<Button>> giftListButton;
  std::vector<Ref<GiftPackageUnit>> giftUnitList;  // of the chosen gift
  Ref<Text> title, buyButtonText;
  FIELDS(giftListButton, giftUnitList, title, buyButtonText)
  OPERATIONS(OnEightButton, BuyButton)

  void Created() override { _instence = this; }
  void OpenLayer() override;
  void OnEightButton(int index);
  void BuyButton();

 private:
  int gift_ = 0;
};
