// A plate that fills the screen. While it is opaque nobody misses the board behind it, which costs
// as much to draw as all the rest: the main camera rests, and what is `behind` is not drawn.
#pragma once
#include "engine/object/Component.h"

class CanvasGroup;

class Curtain : public Component {
 public:
  Ref<CanvasGroup> behind;  // set in the scene file; may be missing
  FIELDS(Optional(behind))

  void LateUpdate() override;
  void Disabled() override { Cover(false); }

 private:
  void Cover(bool covers);
  bool covers_ = false;
};
