// What the chests hold and how often, for this player: it changes with the heroes he has.
#pragma once
#include "game/foundation/ui/UIBase.h"

class Text;

class ChestOdds : public UIBase {
 public:
  Ref<Text> odds;  // set in the scene file
  FIELDS(odds)

  void OpenLayer() override;
};
