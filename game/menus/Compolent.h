// "Do you like the game?" After the 5th, 10th and 15th stage, until the player answers.
#pragma once
#include "game/foundation/UIBase.h"

class Compolent : public UIBase {
 public:
  static inline Ref<Compolent> _instance;
  std::vector<Ref<SceneObject>> startList;  // the stars
  FIELDS(startList)
  OPERATIONS(RateUs)

  void Created() override { _instance = this; }
  void Started() override;
  void OpenLayer() override;
  void RateUs();

 private:
  bool ShouleShowThisLayer() const;
};
