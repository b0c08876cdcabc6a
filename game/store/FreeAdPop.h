// Level gifts without videos: for ten levels, or for all. Every menu start gives all levels to the
// player, so both are his already; its button comes and sells to profiles that lack them.
#pragma once
#include "game/foundation/ui/UIBase.h"

class Button;
class Text;

class FreeAdPop : public UIBase {
 public:
  static inline Ref<FreeAdPop> _instence;

  // set in the scene file
  Ref<Text> freeOneTitle, freeAllTitle;
  Ref<Button> freeOneButton, freeAllButton;
  Ref<SceneObject> opener;  // the button on the player's page
  FIELDS(freeOneTitle, freeAllTitle, freeOneButton, freeAllButton, opener)
  OPERATIONS(OnFreeOneButton, OnFreeAllButton)

  void Created() override { _instence = this; }
  void Started() override;
  void ShowOpener();  // there is something to sell
  void OpenLayer() override;
  void SetData();
  void OnFreeOneButton();
  void OnFreeAllButton();

 private:
  void BuyLevels(bool all);
  void PlaySussessAnim();
};
