// Explains, once, what planes drop over a battle. Its button hangs in the menu until it was read.
#pragma once
#include "game/foundation/UIBase.h"

class AirdropPop : public UIBase {
 public:
  static inline Ref<AirdropPop> _instence;
  Ref<SceneObject> mainButtonObj;
  FIELDS(mainButtonObj)

  void Created() override { _instence = this; }
  void Started() override { SetMainButtonData(); }
  void OpenLayer() override;
  void CloseLayer() override;
  void SetMainButtonData();
};
