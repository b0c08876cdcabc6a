// Whom an elite or a boss summons: smaller, without a bar or an arrow, and as strong in this battle
// as its zombies are.
#pragma once
#include "game/monsters/EliteMonsterBase.h"

class EliteMonsterSub : public EliteMonsterBase {
 public:
  EliteMonsterSub() { scaling_ = EnemyScaling::Zombie; }
  void InitAttribute(int MonsterID) override;

 protected:
  bool Knows(const EliteSkillBase& skill) const override;  // only those of its row
};
