// How strong an enemy is in the running battle: the life and attack of its table row, times what
// the stage, the survival chapter, the tower's layer or the epic challenge make of them.
#pragma once
#include <cstdint>

#include "game/foundation/tables/PlayType.h"

// Who asks. The rule is one, with small differences.
enum class EnemyScaling {
  Boss,          // its attack is weakened in the last chapters
  Elite,         // life grows as others' attack does, and the other way round
  Zombie,        // set up by id, also whoever is called
  SpawnedZombie  // set up by its spawner. In the epic challenge a multiple of 0 counts as 1, and no
                 // tower counts
};

// What the running battle multiplies by, as plain values.
struct BattleStrength {
  DataStruct::PlayType type = DataStruct::PlayType::NORMAL;  // fought
  int level = 0;                                             // the spawner's: waves, in survival
  // chapter stages and escapes
  double stageHp = 1, stageAttack = 1;
  float bossAttack = 1;  // of bosses alone
  // the tower
  bool isDefense = false;
  float layerGrowth = 1;
  int layer = 0;
  // the epic challenge
  float cavernHp = 1, cavernAttack = 1;
  bool isEndless = false;
  int endlessDepth = 0;

  static BattleStrength Now();
};

struct EnemyStats {
  int64_t hp = 0, attack = 0;
  double skillAttackScale = 1;  // for the skills of bosses
};

EnemyStats Scale(int64_t hp, int64_t attack, BattleStrength battle, EnemyScaling who);
