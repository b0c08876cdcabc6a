// The gift that the no-ads pack brings every day, and its button beside the map.
#pragma once
#include "game/foundation/ui/UIBase.h"

class GiftPackageUnit;

class NoAdDayGift : public UIBase {
 public:
  static inline Ref<NoAdDayGift> _instence;

  // set in the scene file
  Ref<SceneObject> mainButton;  // the button
  std::vector<Ref<GiftPackageUnit>> cells;
  FIELDS(mainButton, cells)
  OPERATIONS(OpenThisLayer, OnReciveButton)

  void Created() override { _instence = this; }
  void Started() override;
  void SetaDataMainButton();  // the button is there exactly while a gift waits
  bool OpenThisLayer();       // no: none waits
  void OnReciveButton();
};
