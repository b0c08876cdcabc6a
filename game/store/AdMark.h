// The sign of a video on a button that is paid with one. Owners of "No ads" do not see it.
#pragma once
#include "engine/object/Component.h"

class AdMark : public Component {
 public:
  void Enabled() override { Update(); }
  void Update() override;
};
