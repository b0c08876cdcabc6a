// What all elites and bosses share.
#include <gtest/gtest.h>

#include "engine/navigation/Agent.h"
#include "game/bosses/BossBlood.h"
#include "game/monsters/MonsterBase.h"
#include "tests/support/Street.h"

namespace {

class EliteLife : public Street {
 protected:
  static MonsterBase& Enemy(DataStruct::MonsterType type) {
    ReadMonsterTable::_Instance->AllMonsterDataDic[5] = {.ID = 5,
                                                         .Key = 5,
                                                         .Type = type,
                                                         .Attack = 10,
                                                         .HP = 1000,
                                                         .Speed = 4,
                                                         .Run_Speed = 8,
                                                         .Size = 1};
    SceneObject* made = World::New("Enemy", World::Find("Monster"));
    made->Add<Agent>();
    auto& enemy = *made->Add<MonsterBase>();
    enemy.InitAttribute(5);
    enemy.ActivationMonster();
    Spawner()._monster_life_number++;
    return enemy;
  }
};

}  // namespace

TEST_F(EliteLife, ANegativeValueHurtsAPositiveOneHeals) {
  Ref<MonsterBase> elite = &Enemy(DataStruct::MonsterType::Elite);
  elite->UpdateHp(-300);
  EXPECT_EQ(elite->CurrentHp, 700);
  elite->UpdateHp(500);
  EXPECT_EQ(elite->CurrentHp, 1000);
  elite->DeepenDamage(2, 1);
  elite->UpdateHp(-100);
  EXPECT_EQ(elite->CurrentHp, 800);

  elite->DownMonsterSpeed(.5f, 1, nullptr);
  elite->DownMonsterSpeed(.5f, 1, nullptr);
  EXPECT_FLOAT_EQ(elite->runSpeed(), 2);
  drive::Seconds(1.1f);
  EXPECT_FLOAT_EQ(elite->runSpeed(), 8);
  elite->DownMonsterSpeed(0, 3, nullptr);
  elite->DownMonsterSpeed(2, 1, nullptr);  // a rage
  EXPECT_FLOAT_EQ(elite->runSpeed(), 16);
  elite->RecoverMonsterSpeed();

  const int alive = Spawner().monster_life_number();
  elite->UpdateHp(-5000);
  elite->UpdateHp(-5000);
  EXPECT_EQ(Battle()._kill_elite, 1);
  EXPECT_EQ(Spawner().monster_life_number(), alive - 1);
  drive::Seconds(3.1f);
  EXPECT_FALSE(elite);
}

TEST_F(EliteLife, ABossComesBackTenTimesAsStrongInEscapes) {
  Battle()._now_play_type = DataStruct::PlayType::ESCAPE;
  MonsterBase& boss = Enemy(DataStruct::MonsterType::Boss);
  BossBlood& bar = *boss.Get<BossBlood>();
  boss.UpdateHp(-300);
  EXPECT_EQ(bar.now_blood, 700);
  boss.UpdateHp(-5000);
  boss.UpdateHp(-5000);
  EXPECT_EQ(Battle()._kill_Boss, 0);
  drive::Seconds(2.1f);
  EXPECT_EQ(boss.CurrentHp, 10000);
  EXPECT_EQ(bar.now_blood, 10000);
  EXPECT_EQ(boss.AttackNumber, 100);
  boss.UpdateHp(-1);
  EXPECT_EQ(boss.CurrentHp, 9999);
}

TEST_F(EliteLife, TheBarStandsStillInTowerDefence) {
  MonsterBase& boss = Enemy(DataStruct::MonsterType::Boss);
  Player()._play_mode = DataStruct::PlayType::DEFENSE;
  boss.UpdateHp(-300);
  EXPECT_EQ(boss.CurrentHp, 700);
  EXPECT_EQ(boss.Get<BossBlood>()->now_blood, 1000);
}
