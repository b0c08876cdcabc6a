// What clips of the interface tell the game's singletons at their moments.
#pragma once
#include "engine/object/Component.h"

class UIAnimtion : public Component {
 public:
  OPERATIONS(OpenBeginGamePlane_An, AdvancedLevelAnCenter_An, CountDownSound)

  void OpenBeginGamePlane_An();     // the begin panel is half up: write what it offers
  void AdvancedLevelAnCenter_An();  // a rank-up: the page turns over
  void CountDownSound(std::string stage);
};
