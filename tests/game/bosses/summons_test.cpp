// The leech's lines, the ghost's night, and whom bosses call to help them.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "game/bosses/pieces/MaskSkill.h"
#include "game/bosses/pieces/Minions.h"
#include "game/bosses/pieces/SummonSkills.h"
#include "game/foundation/effects/FXLine.h"
#include "game/heroes/SquadRevive.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Street.h"

using namespace BossNew;

namespace {

constexpr int kGhost = 21010, kLeech = 21011, kBurrower = 21012, kDigger = 21017;  // rows

class BossHelpers : public StreetOfWounds {
 protected:
  // Looks at the captain and does only what the test tells it.
  static BossController& Boss(int row, float away) {
    const int key = ReadMonsterTable::_Instance->GetDataByID(row).Key;
    SceneObject* made =
        Spawner().Make(LoadTemplate(fmt::format("Prefab/Monster/Boss/Boss_{}", key)),
                       CaptainPlace() - vec3(0, 0, away), row);
    drive::Seconds(2.5f);  // it is out of the ground
    return *made->Get<BossController>();
  }
  static void Cast(BossController& boss, size_t skill) {
    boss.object->LookAt(CaptainPlace());
    boss.m_Skills[skill]->m_NeedTime = 5;
    boss.m_Skills[skill]->PlaySkill();
  }
  static size_t Lines() { return World::All<FXLine>().size(); }
};

}  // namespace

TEST_F(BossHelpers, TheLeechDrinksUntilItsPreyHasGone) {
  BossController& leech = Boss(kLeech, 8);
  leech.CurrentHp = leech.TotleHp / 2;
  Cast(leech, 0);
  drive::Seconds(2.5f);
  EXPECT_EQ(Lines(), 1u);
  EXPECT_GT(Lost(), 0);
  EXPECT_GT(leech.CurrentHp, leech.TotleHp / 2);
  leech.object->Move({0, 0, -8});
  drive::Seconds(.1f);
  EXPECT_EQ(Lines(), 0u);
  const int64_t lost = Lost();
  drive::Seconds(1.5f);
  EXPECT_EQ(Lost(), lost);
  EXPECT_EQ(leech.m_State, BossState::Idle);

  // Nobody is tied to a dead one, also by what is in the air still.
  leech.object->Move({0, 0, 8});
  Cast(leech, 0);
  drive::Seconds(1.2f);
  leech.UpdateHp(-leech.TotleHp);
  drive::Seconds(1);
  EXPECT_EQ(Lines(), 0u);
}

TEST_F(BossHelpers, WhoIsBlindDiesByTheGhostsBlow) {
  for (const bool isBlind : {false, true}) {
    BossController& ghost = Boss(kGhost, 9);
    const Ref<RoleController> captain = &Captain();  // as he is late in the game
    const int64_t blow = ghost.m_Skills[1]->data.Attack, before = Lost();
    if (isBlind) {
      Cast(ghost, 0);
      drive::Seconds(2.3f);
      EXPECT_TRUE(ghost.Get<MaskSkill>()->m_MaskBullet->Covers(*Captain().object));
      EXPECT_EQ(Lost(), before) << "darkness alone hurts nobody";
    }
    Cast(ghost, 1);
    drive::Seconds(2);
    EXPECT_EQ(!captain || captain->_is_death, isBlind);
    if (!isBlind) EXPECT_EQ(Lost() - before, blow);
    drive::Seconds(5);
    EXPECT_FALSE(ghost.Get<MaskSkill>()->m_MaskBullet->IsDark());
    World::Destroy(ghost.object);
    drive::Frames(1);
  }
}

TEST_F(BossHelpers, AThirdOfTheScorpionsComes) {
  BossController& burrower = Boss(kBurrower, 16);
  auto& skill = *burrower.Get<SummonScorpionSkill>();
  const int before = Spawner().monster_life_number();
  for (const auto& [count, come] : {std::pair{2, 0}, {5, 1}, {9, 3}}) {
    skill.m_Count = count;
    Cast(burrower, 0);
    drive::Seconds(1.1f);
    const auto scorpions = World::All<ScorpionMonsterController>();
    EXPECT_EQ(static_cast<int>(scorpions.size()), come);
    EXPECT_EQ(Spawner().monster_life_number(), before + come);
    for (ScorpionMonsterController* one : scorpions) {
      EXPECT_EQ(one->boss_Animator->State(), "Run") << "it is on its way";
      one->UpdateHp(-one->CurrentHp);
      World::Destroy(one->object);
    }
    drive::Seconds(1);
  }
  ExpectError("has nobody to call");
  skill.m_ScorpionPrefab = nullptr;
  Cast(burrower, 0);
  drive::Seconds(1.1f);
  EXPECT_EQ(Spawner().monster_life_number(), before);
}

TEST_F(BossHelpers, AScorpionBurstsUnlessItIsDead) {
  for (const bool dies : {false, true}) {
    const int64_t before = Lost();
    SceneObject* made = Spawner().Send(LoadTemplate("Prefab/Monster/Monster_1023"),
                                       CaptainPlace() - vec3(0, 0, 2), 1023);
    const Ref<ScorpionMonsterController> scorpion = made->Get<ScorpionMonsterController>();
    drive::Seconds(.4f);
    EXPECT_EQ(Lost(), before) << "it blinks first";
    if (dies) scorpion->UpdateHp(-scorpion->CurrentHp);
    drive::Seconds(1);
    EXPECT_EQ(Lost() > before, !dies);
    EXPECT_FALSE(scorpion);
  }
}

TEST_F(BossHelpers, TheCalledGrowWithTheBattle) {
  auto& stage = ReadStageStaticData::_instance->StageDataList.At(1001);
  for (const auto& [who, row] :
       {std::pair{"Monster_1022", 1022}, {"Rabbit", 1022}, {"Monster_1023", 1023}}) {
    std::vector<double> lives, blows;
    for (const int strength : {1, 1000}) {
      stage.HP_Multiple = stage.Attack_Multiple = strength;
      SceneObject* made = Spawner().Send(LoadTemplate(std::string("Prefab/Monster/") + who),
                                         CaptainPlace() - vec3(0, 0, 2), row);
      lives.push_back(static_cast<double>(made->Get<MonsterBase>()->TotleHp));
      Captain()._role_hp = kMuch;
      EXPECT_TRUE(drive::Until([] { return Lost() > 0; }, 6)) << who;
      blows.push_back(static_cast<double>(Lost()));
      const Ref<SceneObject> gone = made;
      if (gone) World::Destroy(gone);
      drive::Frames(1);
    }
    EXPECT_DOUBLE_EQ(lives[1], 1000 * lives[0]) << who;
    EXPECT_DOUBLE_EQ(blows[1], 1000 * blows[0]) << who;
  }
}

// Both leave the picture as bright as it was, whoever goes first.
TEST_F(BossHelpers, TwoGhostsCloseTheViewTogether) {
  PostProcess& picture = *World::New("Picture")->Add<PostProcess>();
  PostProcessProfile profile;
  profile.vignette = std::make_unique<PostProcessProfile::Vignette>();
  profile.vignette->intensity.value = .2f;
  picture.profile = &profile;
  BossController &first = Boss(kGhost, 9), &second = Boss(kGhost, 11);
  Cast(first, 0);
  drive::Seconds(1.5f);
  Cast(second, 0);
  drive::Seconds(1.5f);
  EXPECT_GT(profile.vignette->intensity.value, .9f);
  drive::Seconds(14);
  EXPECT_FLOAT_EQ(profile.vignette->intensity.value, .2f);
  picture.profile = nullptr;
}

TEST_F(BossHelpers, WolvesGuardTheirBossAsLongAsHeLives) {
  BossController& leech = Boss(kLeech, 18);
  Cast(leech, 2);
  drive::Seconds(6);
  const auto wolves = World::All<WolfMonsterController>();
  ASSERT_EQ(wolves.size(), 2u);
  for (WolfMonsterController* wolf : wolves)
    EXPECT_LT(glm::distance(wolf->object->Position(), leech.object->Position()), 6);
  EXPECT_GT(leech.m_Skills[2]->m_NeedTime, 0) << "he calls only once";
  leech.UpdateHp(-leech.TotleHp);
  drive::Seconds(5);
  for (WolfMonsterController* wolf : wolves) EXPECT_LT(FromCaptain(*wolf), 5);
}

TEST_F(BossHelpers, RabbitsGoMadWhenTheirBossDies) {
  BossController& digger = Boss(kDigger, 18);
  Cast(digger, 2);
  drive::Seconds(1.2f);
  const auto rabbits = World::All<RabbitMonsterController>();
  ASSERT_EQ(rabbits.size(), 3u);
  RabbitMonsterController& rabbit = *rabbits[0];
  for (const RabbitMonsterController* one : rabbits) {
    EXPECT_LT(FromCaptain(*one), 5);
    EXPECT_GT(FromCaptain(*one), 2) << "on the captain's head";
  }
  const int64_t attack = rabbit.baseAttribute.Attack;
  digger.UpdateHp(-digger.TotleHp);
  drive::Frames(2);
  EXPECT_EQ(rabbit.baseAttribute.Attack, attack * 3 / 2);
  const int64_t life = rabbit.CurrentHp;
  rabbit.UpdateHp(-10);
  EXPECT_EQ(rabbit.CurrentHp, life - 15);
}

// He dives for a hero who lies dead, and the frozen hero brings the squad back meanwhile.
TEST_F(BossHelpers, TheBurrowerComesUpForARevivedSquad) {
  BossController& burrower = Boss(kBurrower, 12);
  burrower.m_CanAttack = false;
  burrower.ActivationMonster();
  SoldierMgr::_instance->_revive->_is_can_revive = true;
  Captain().HitPlayer(2 * kMuch, false);
  drive::Seconds(1.6f);
  burrower.m_Skills[2]->PlaySkill();
  drive::Seconds(3);
  ASSERT_TRUE(SoldierMgr::_instance->_captain);
  EXPECT_TRUE(burrower.object->HasTag("Mouse"));
  EXPECT_TRUE(drive::Until([&] { return burrower.object->HasTag("MonsterBoss"); }, 10));
}
