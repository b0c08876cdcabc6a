// What the battle makes of an enemy's table row.
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "game/monsters/EnemyStats.h"
#include "game/selfplay/ScopedTables.h"

using DataStruct::PlayType;

namespace {

constexpr int64_t kMost = std::numeric_limits<int64_t>::max(),
                  kLeast = std::numeric_limits<int64_t>::min();

struct Case {
  const char* what;
  EnemyScaling who;
  BattleStrength battle;
  int64_t hp, attack;  // of 1000 and 100
  double skills = 1;
};

BattleStrength Chapter(float boss = 1) {
  return {.type = PlayType::NORMAL, .stageHp = 2.5, .stageAttack = 1.5, .bossAttack = boss};
}
BattleStrength Survival(int chapter, int level) {
  return {.type = static_cast<PlayType>(100 + chapter), .level = level};
}
BattleStrength Epic(float hp, float attack, int depth = 0) {
  return {.type = PlayType::CAVERN,
          .cavernHp = hp,
          .cavernAttack = attack,
          .isEndless = depth > 0,
          .endlessDepth = depth};
}
BattleStrength TowerStrength(int layer) {
  return {.type = PlayType::DEFENSE, .isDefense = true, .layerGrowth = 2, .layer = layer};
}
BattleStrength EpicTower() {
  BattleStrength both = Epic(3, 3);
  both.isDefense = true, both.layerGrowth = 2, both.layer = 1;
  return both;
}

}  // namespace

TEST(EnemyStats, FollowModeAndLevel) {
  const ScopedTables tables;
  using enum EnemyScaling;
  const float tenth = 3.45f * std::pow(1.06f, 10.f);
  const Case cases[] = {
      {"chapter", Zombie, Chapter(.7f), 2500, 150, 1.5},
      {"boss of a late chapter", Boss, Chapter(.7f), 2500, 105, 1.5},
      {"survival, first wave", Zombie, Survival(1, 0), 3450, 345, 3.45f},
      {"survival, tenth wave", Boss, Survival(1, 10), int64_t(1000 * tenth), int64_t(100 * tenth),
       tenth},
      {"tower, layer 0", Zombie, TowerStrength(0), 1000, 100},
      {"tower, layer 3", SpawnedZombie, TowerStrength(3), 8000, 800, 8},
      {"epic", Boss, Epic(3, 2), 3000, 200, 2},
      {"epic without multiples, spawned", SpawnedZombie, Epic(0, 0), 1000, 100},
      {"epic without multiples, by id", Zombie, Epic(0, 0), 0, 0, 0},
      {"endless", Zombie, Epic(1, 1, 10), int64_t(1000 * std::pow(1.04f, 10.f)),
       int64_t(100 * std::pow(1.05f, 10.f)), std::pow(1.05f, 10.f)},
      {"tower and epic, by id", Zombie, EpicTower(), 6000, 600, 6},
      {"tower and epic, spawned", SpawnedZombie, EpicTower(), 3000, 300, 3},
  };
  for (const Case& c : cases) {
    const EnemyStats stats = Scale(1000, 100, c.battle, c.who);
    EXPECT_EQ(stats.hp, c.hp) << c.what;
    EXPECT_EQ(stats.attack, c.attack) << c.what;
    EXPECT_DOUBLE_EQ(stats.skillAttackScale, c.skills) << c.what;
  }
}

TEST(EnemyStats, StopAtTheLargestNumber) {
  const ScopedTables tables;
  const EnemyStats last = Scale(1'000'000, 1'000'000, Survival(28, 1), EnemyScaling::Zombie);
  EXPECT_EQ(last.hp, kMost);
  const EnemyStats infinite = Scale(kMost, 1, Epic(1e30f, 1), EnemyScaling::Zombie);
  EXPECT_EQ(infinite.hp, kLeast);  // a zombie repairs it in its next frame
}
