// On a button of the developer panel: asks the publisher's service for news and offers, and logs
// them.
#pragma once
#include "engine/object/Component.h"

class TestManager : public Component {
 public:
  static inline Ref<TestManager> instance;
  OPERATIONS(OnButtonTestClick)

  void Created() override { instance = this; }
  void OnButtonTestClick();
};
