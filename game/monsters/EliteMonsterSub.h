// Whom an elite or a boss summons: smaller, without a bar or an arrow. What an elite calls has a
// row for each tier of loot, which says how strong it is.
#pragma once
#include "game/monsters/EliteMonsterBase.h"

class EliteMonsterSub : public EliteMonsterBase {
 public:
  explicit EliteMonsterSub(EnemyScaling grows = EnemyScaling::Summoned) { scaling_ = grows; }
  void InitAttribute(int MonsterID) override;

 protected:
  bool Knows(const EliteSkillBase& skill) const override;  // only those of its row
};
