// The spawner of the running battle: base of one class for each battle mode.
#pragma once
#include "engine/object/Component.h"

class MonsterManage : public Component {
 public:
  static inline Ref<MonsterManage> _instance;  // the one created last

  void Created() override { _instance = this; }
};
