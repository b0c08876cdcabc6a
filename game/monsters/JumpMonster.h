// Comes in leaps, on a spring: it crouches, shoots forward, lands. Between two leaps it is easy
// prey.
#pragma once
#include "game/monsters/CommonMonsterBase.h"

class JumpMonster : public CommonMonsterBase {
 public:
  JumpMonster() { rest_ = 1; }
  void StartDetectionPlayer() override;
  Routine Hop();

 protected:
  void Chase() override { StartRoutine(&JumpMonster::Hop); }
  void Wander() override { StartRoutine(&JumpMonster::Hop); }
  bool IsBusy() const override { return IsRoutineRunning(&JumpMonster::Hop); }
  void Strike(SceneObject& target) override;  // unless it has walked away
};
