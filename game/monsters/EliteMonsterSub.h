// Whom an elite summons: smaller, as strong as its row says, without a bar or an arrow.
#pragma once
#include "game/monsters/EliteMonsterBase.h"

class EliteMonsterSub : public EliteMonsterBase {
 public:
  EliteMonsterSub() { scaling_ = EnemyScaling::Summoned; }
  void InitAttribute(int MonsterID) override;

 protected:
  bool Knows(const EliteSkillBase& skill) const override;  // only those of its row
};
