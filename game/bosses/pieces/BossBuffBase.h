// What a skill puts on its boss for a while. It goes by itself.
#pragma once
#include "game/bosses/pieces/BossController.h"

namespace BossNew {

class BossBuffBase : public Component {
 public:
  void Init(BossController* bossController, float duration, BossState skill);
  void PhysicsStep() override;

 protected:
  Ref<BossController> m_BossController;
  float m_Duration = 5;     // seconds left
  BossState m_BossSkill{};  // whose work it is
};

}  // namespace BossNew
