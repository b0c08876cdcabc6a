// Sells the gift that was dug up, as long as its hour lasts. Its button beside the map counts down.
#pragma once
#include "game/foundation/ui/UIBase.h"

class GiftView;
class Image;

class ShovolGiftControler : public UIBase {
 public:
  static inline Ref<ShovolGiftControler> _instence;

  // set in the scene file
  Ref<SceneObject> MainGiftObj;  // the button
  Ref<GiftView> view;
  FIELDS(MainGiftObj, view)
  OPERATIONS(OnBuyButton)

  void Created() override { _instence = this; }
  void Started() override;
  void SetMainGiftData();  // the button is there exactly while a gift is on offer
  Image& ShowMainGift();   // where a new find flies
  void OpenLayer() override;
  void CloseLayer() override;
  void OnBuyButton();

 private:
  void SetData();
  void BuyButtonCallBack(int gift);
  void RunOut();
  int shown_ = 0;
};
