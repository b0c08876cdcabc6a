// The partner's gift: once for each player who has signed in there. A button beside the map opens
// it until it is taken.
#pragma once
#include <string>

#include "game/foundation/ui/UIBase.h"

class GiftPackageUnit;

class DVGiftPlane : public UIBase {
 public:
  static inline Ref<DVGiftPlane> _instance;

  // set in the scene file
  Ref<SceneObject> openButton;  // beside the map
  Ref<GiftPackageUnit> gift_package;
  FIELDS(openButton, gift_package)
  OPERATIONS(OpenOnClick, CloseOnClick, BuyOnClick)

  void Created() override;
  void Started() override;
  void UpOpenButton();
  void OpenOnClick();
  void CloseOnClick();
  void BuyOnClick();

 private:
  void TakeStartStatus(int code, const std::string& reply);
  void TakeStatus(int code, const std::string& reply);
  void OpenSignIn();
  static void Result();

  bool isKnown_ = false;  // the partner said in this run that the gift still waits
  int presses_ = 0;       // that led to the page to sign in on
};
