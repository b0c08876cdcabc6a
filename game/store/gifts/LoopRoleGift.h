// Sells a hero whom the player has passed by: the sniper or the ninja, for a day at a time. The
// button beside the map shows whose day it is.
#pragma once
#include "game/foundation/ui/UIBase.h"

class GiftView;
class Sprite;

class LoopRoleGift : public UIBase {
 public:
  static inline Ref<LoopRoleGift> _instence;

  // set in the scene file
  Ref<SceneObject> mainGiftObj;  // the button
  Ref<GiftView> view;
  FIELDS(mainGiftObj, view)
  OPERATIONS(ShowThisLayer, OnBuyButton)

  void Created() override { _instence = this; }
  void Started() override;
  void SetMainButtonData();
  const Sprite* HeroPicture() const;  // on the button
  bool ShowThisLayer();               // no: nobody is on offer
  void OnBuyButton();

 private:
  void SetData();
  void BuyCallBack(int hero);
  void RunOut();
  int shown_ = 0;  // as LoopRoolGiftManager counts them
};
