// Sits on an animated object of the menu or the battle and tells the game's singletons what its
// clips announce.
#pragma once
#include "engine/object/Component.h"

class UIAnimtion : public Component {
 public:
  OPERATIONS(OpenBeginGamePlane_An, AdvancedLevelAnCenter_An, CountDownSound, GouGouAnimal,
             SettlementEndAnimal)

  void OpenBeginGamePlane_An();            // the begin panel is half up: write what it offers
  void AdvancedLevelAnCenter_An();         // a rank-up: the page turns over
  void CountDownSound(std::string stage);  // "3", "2", "1", "GO"
  void GouGouAnimal(int index);            // the result ticks a task off
  void SettlementEndAnimal();              // the result is open
};
