// An elite. Its life bar shows while it is being hurt; a decoy can lure it away.
#pragma once
#include "game/monsters/SkilledMonster.h"

class EliteSkillBase;

class EliteMonsterBase : public SkilledMonster {
 public:
  EliteMonsterBase() { scaling_ = EnemyScaling::Elite; }
  void InitAttribute(int MonsterID) override;
  void SleepMonster() override;

 protected:
  virtual bool Knows(const EliteSkillBase&) const { return true; }
  bool MayBeLured() const override;  // until the lure has burst
};
