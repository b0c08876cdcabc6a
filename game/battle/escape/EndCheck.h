// The exit of an escape. Its children are the way out, which the squad runs when its leader
// arrives.
#pragma once
#include "engine/object/Component.h"

class EndCheck : public Component {
 public:
  void TriggerStay(SceneObject& other) override;  // he may have come before it opened
};
