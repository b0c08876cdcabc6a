// "Do you like the game?" Asked on coming home from the 5th, 10th and 15th stage, until the player
// answers.
#pragma once
#include "game/foundation/ui/UIBase.h"

class Animator;
class Text;

class Compolent : public UIBase {
 public:
  static inline Ref<Compolent> _instance;

  // set in the scene file
  Ref<Text> titleText, desText, rateUsText;
  std::vector<Ref<SceneObject>> startList;  // the stars
  Ref<Animator> anim;
  FIELDS(titleText, desText, rateUsText, startList, anim)
  OPERATIONS(RateUs)

  void Created() override { _instance = this; }
  void Started() override;
  void OpenLayer() override;  // only when it is time to ask
  void CloseLayer() override;
  void RateUs();

 private:
  void Ask();
  bool ShouleShowThisLayer() const;
  void FitLetters();
  void OpenAnim();
};
