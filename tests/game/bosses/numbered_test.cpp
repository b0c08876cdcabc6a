// Bosses whose skills sit in their clips: when they get a skill, when it begins, what ends it.
#include <gtest/gtest.h>

#include "engine/navigation/Agent.h"
#include "game/bosses/BossBlood.h"
#include "game/bosses/numbered/SkillBase.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/progression/AchievementManager.h"
#include "tests/support/Street.h"

namespace {

using BossState = BossMonster::BossState;

class NumberedBosses : public Street {
 protected:
  // Of the first chapter that has it, out of the ground and free.
  static BossMonster& Boss(int key, float away) {
    int row = 0;
    for (const auto& [id, one] : ReadMonsterTable::_Instance->AllMonsterDataDic)
      if (one.Key == key && one.Type == DataStruct::MonsterType::Boss && !row) row = id;
    SceneObject* made =
        Spawner().Send(LoadTemplate("Prefab/Monster/Boss/Boss_" + std::to_string(key)),
                       CaptainPlace() + vec3(0, 0, away), row);
    BossMonster& boss = *made->Get<BossMonster>();
    drive::Until([&] { return boss.HasStarted() && boss.CurrentBossState == BossState::Skill; }, 1);
    EXPECT_TRUE(drive::Until([&] { return boss.CurrentBossState == BossState::Normal; }, 3));
    return boss;
  }
  static SkillBase& Skill(const BossMonster& boss, int slot) {
    return *boss.skills[static_cast<size_t>(slot - 1)];
  }
  static int KillsOfTheLogger() {
    for (const AchievementSave& line : AchievementManager::_instance->_save_data)
      if (line._type == DataStruct::AchievementType::Kill_Boss_Monster && line._target_id == 1)
        return line._complete_number;
    return -1;
  }
};

}  // namespace

TEST_F(NumberedBosses, GetTheirSkillsAsTheirLifeGoesDown) {
  BossMonster& boss = Boss(1, 40);
  const int kills = Battle()._kill_Boss, achieved = KillsOfTheLogger();
  const auto active = [&] {
    return std::ranges::count_if(boss.skills,
                                 [](SkillBase* skill) { return skill->IsSkillActive; });
  };
  const auto goDownTo = [&](double share) {
    boss.UpdateHp(static_cast<int64_t>(static_cast<double>(boss.TotleHp) * share) - boss.CurrentHp);
  };
  EXPECT_EQ(active(), 1);
  goDownTo(.75);
  EXPECT_EQ(active(), 1);
  goDownTo(.69);
  EXPECT_EQ(active(), 2);
  boss.UpdateHp(boss.TotleHp);
  EXPECT_EQ(boss.CurrentHp, boss.TotleHp);
  EXPECT_EQ(boss.Get<BossBlood>()->now_blood, boss.TotleHp);
  goDownTo(.3);
  EXPECT_EQ(active(), 3);
  boss.UpdateHp(-boss.TotleHp);
  EXPECT_EQ(active(), 0);
  EXPECT_EQ(Battle()._kill_Boss, kills + 1);
  EXPECT_EQ(KillsOfTheLogger(), achieved + 1);
}

TEST_F(NumberedBosses, BeginASkillWhereItsRowSays) {
  const struct {
    int boss, slot;
    float away;
    bool begins;
  } cases[] = {{1, 1, 9, true}, {1, 1, 9.5f, false},  // a reach of 9 for all of them
               {1, 2, 9, true}, {1, 2, 9.5f, false}, {1, 3, 19, true}, {1, 3, 20, false}};
  for (const auto& one : cases) {
    BossMonster& boss = Boss(one.boss, 30);
    for (SkillBase* skill : boss.skills) skill->IsSkillActive = false;
    SkillBase& skill = Skill(boss, one.slot);
    skill.skillData.Attack_Dis = 9;
    skill.skillData.CD_Time = 5;
    boss.IsAttack_Rate = true;
    boss._mesh_agent->Enable(false);
    boss.DetectionTarget();
    boss.object->SetPosition(boss.PlayerRoleTarget->Position() + vec3(0, 0, one.away));
    skill.IsSkillActive = true;
    const bool begins = drive::Until([&] { return skill.IsSkillCD; }, .6f);
    EXPECT_EQ(begins, one.begins) << one.boss << '/' << one.slot << " from " << one.away;
    World::Destroy(boss.object);
    drive::Frames(1);
  }
}

TEST_F(NumberedBosses, AStunEndsASkillAndItGoesOnAfterwards) {
  Ref<BossMonster> boss = &Boss(1, 12);
  ASSERT_TRUE(drive::Until([&] { return boss->CurrentBossState == BossState::Skill; }, 10));
  boss->Repel(CaptainPlace(), 2, nullptr);
  drive::Seconds(1);
  EXPECT_FALSE(boss->is_ActivationState);
  const vec3 place = boss->object->Position();
  drive::Seconds(2);
  EXPECT_NEAR(glm::distance(boss->object->Position(), place), 0, .01f);
  EXPECT_TRUE(drive::Until([&] { return boss->CurrentBossState == BossState::Skill; }, 15));
}

TEST_F(NumberedBosses, InEscapesTheyComeBackTenTimesAsStrong) {
  BossMonster& boss = Boss(1, 40);
  Battle()._now_play_type = DataStruct::PlayType::ESCAPE;
  const int64_t life = boss.TotleHp;
  const int kills = Battle()._kill_Boss;
  boss.UpdateHp(-life);
  EXPECT_TRUE(boss._is_death);
  drive::Seconds(2.1f);
  EXPECT_EQ(boss.CurrentHp, 10 * life);
  EXPECT_EQ(boss.Get<BossBlood>()->now_blood, 10 * life);
  EXPECT_TRUE(boss.Get<BossBlood>()->Blood_Obj->IsOn());
  EXPECT_EQ(boss.CurrentBossState, BossState::Normal);
  EXPECT_EQ(Battle()._kill_Boss, kills);
}
