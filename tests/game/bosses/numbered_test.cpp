// Bosses whose skills sit in their clips: when they get a skill, when it begins, what ends it.
#include <gtest/gtest.h>

#include <functional>

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Collider.h"
#include "engine/render/Marks.h"
#include "game/bosses/BossBlood.h"
#include "game/bosses/numbered/Mines.h"
#include "game/bosses/numbered/No1Skills.h"
#include "game/bosses/numbered/No2Skills.h"
#include "game/bosses/numbered/No3Skills.h"
#include "game/bosses/numbered/No7Skills.h"
#include "game/bosses/numbered/No9Skills.h"
#include "game/bosses/numbered/ShadowMonster.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/progression/AchievementManager.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Street.h"

namespace {

// Spawns bosses from their prefabs into the street of the base fixture, lets game time run with
// the drive helpers and judges them by state, tags, flags and the life the captain loses. Boss()
// waits until one has come out and is free, and Skill() picks one of its skills. The tests then
// force life, place or the skills' active flags, so that one skill or blow can be watched apart
// from the others. Where a loop runs several bosses through the same street, each is destroyed
// before the next is made, or its blows and zones would count for its successor.
class NumberedBosses : public Street {
 protected:
  // Of the first chapter that has it, out of the ground and free.
  static BossMonster& Boss(int key, float away) {
    // Zero means none found yet. Several rows can share a key, and the test on row keeps the first
    // that the iteration meets.
    int row = 0;
    for (const auto& [id, one] : ReadMonsterTable::_Instance->AllMonsterDataDic)
      if (one.Key == key && one.Type == DataStruct::MonsterType::Boss && !row) row = id;
    SceneObject* made =
        Spawner().Send(LoadTemplate("Prefab/Monster/Boss/Boss_" + std::to_string(key)),
                       CaptainPlace() + vec3(0, 0, away), row);
    BossMonster& boss = *made->Get<BossMonster>();
    // Coming out of the ground counts as the Skill state. This first wait may run out unnoticed;
    // it is there so that a Normal state from before the start does not satisfy the second wait,
    // the one that can fail the test.
    drive::Until(
        [&] { return boss.HasStarted() && boss.CurrentBossState == BossMonster::BossState::Skill; },
        1);
    EXPECT_TRUE(
        drive::Until([&] { return boss.CurrentBossState == BossMonster::BossState::Normal; }, 3));
    return boss;
  }
  // Slots count from 1 and the list from 0, so slot 3 is skills[2]. The index is not checked: the
  // slot must be one the boss has.
  static SkillBase& Skill(const BossMonster& boss, int slot) {
    return *boss.skills[static_cast<size_t>(slot - 1)];
  }
  // Looks up the saved count of the achievement for killing target 1. Without such a line it gives
  // -1 each time, and a test that expects one more than before then fails.
  static int KillsOfTheLogger() {
    for (const AchievementSave& line : AchievementManager::_instance->_save_data)
      if (line._type == DataStruct::AchievementType::Kill_Boss_Monster && line._target_id == 1)
        return line._complete_number;
    return -1;
  }
};

}  // namespace

TEST_F(NumberedBosses, EveryPlainBlowIsHeard) {
  World::New("Sounds")->Add<EffectSoundManager>();
  for (const auto& [key, sound] :
       std::initializer_list<std::pair<int, const char*>>{{1, "电锯_普通斩"},
                                                          {2, "挥舞沉重_小"},
                                                          {3, "挥舞沉重_大"},
                                                          {7, "挥舞风声_小"},
                                                          {9, "boss弓"},
                                                          {15, "挥舞沉重_大"},
                                                          {24, "挥舞风声_小"},
                                                          {3091, "挥舞风声_小"}}) {
    BossMonster& boss = Boss(key, 60);
    // A new recorder for each boss, made once it is out, so that neither its arrival nor the boss
    // before it is counted.
    const SoundRecorder heard;
    // The clip is started by hand, from 60 away. The sound therefore has to come with the clip and
    // not from a blow that reaches somebody.
    boss.boss_Animator->Play("Attack");
    drive::Seconds(1.1f);
    EXPECT_GT(heard.Count(sound), 0) << key;
    World::Destroy(boss.object);
  }
}

TEST_F(NumberedBosses, GetTheirSkillsAsTheirLifeGoesDown) {
  BossMonster& boss = Boss(1, 40);
  // Both counts outlive a single boss, so only their growth by one is checked.
  const int kills = Battle()._kill_Boss, achieved = KillsOfTheLogger();
  const auto active = [&] {
    return std::ranges::count_if(boss.skills,
                                 [](SkillBase* skill) { return skill->IsSkillActive; });
  };
  // UpdateHp takes a change and not a new value. With 1000 in all and 1000 left, a share of .75
  // passes -250; from 750, a share of .69 passes -60.
  const auto goDownTo = [&](double share) {
    boss.UpdateHp(static_cast<int64_t>(static_cast<double>(boss.TotleHp) * share) - boss.CurrentHp);
  };
  EXPECT_EQ(active(), 1);
  // The second skill comes somewhere between 75 and 69 percent of its life: at .75 there is still
  // one, at .69 there are two.
  goDownTo(.75);
  EXPECT_EQ(active(), 1);
  goDownTo(.69);
  EXPECT_EQ(active(), 2);
  // At 69 percent this would lead to 169, so it shows that healing stops at the full life, in the
  // boss as well as in its bar.
  boss.UpdateHp(boss.TotleHp);
  EXPECT_EQ(boss.CurrentHp, boss.TotleHp);
  EXPECT_EQ(boss.Get<BossBlood>()->now_blood, boss.TotleHp);
  goDownTo(.3);
  EXPECT_EQ(active(), 3);
  // More than the 30 percent that are left. Death must switch off all skills and count once for
  // the battle and once for the achievement.
  boss.UpdateHp(-boss.TotleHp);
  EXPECT_EQ(active(), 0);
  EXPECT_EQ(Battle()._kill_Boss, kills + 1);
  EXPECT_EQ(KillsOfTheLogger(), achieved + 1);
}

TEST_F(NumberedBosses, BeginASkillWhereItsRowSays) {
  // Each limit is caught between two distances where it can be. With a reach of 9, skill 1 of boss
  // 1 begins at 9 and not at 9.5. Others don't take the number as it is: skill 3 of boss 1 still
  // begins at 19, skill 2 of boss 3091 at 30, while skill 2 of boss 15 begins at 8.5 but no longer
  // at 9.
  const struct {
    int boss, slot;
    float away;
    bool begins;
  } cases[] = {{1, 1, 9, true},     {1, 1, 9.5f, false},  // a reach of 9 for all of them
               {1, 2, 9, true},     {1, 2, 9.5f, false}, {1, 3, 19, true},
               {1, 3, 20, false},   {3091, 1, 9, true},  {3091, 1, 9.5f, false},
               {3091, 2, 30, true}, {3091, 3, 9, true},  {3091, 3, 9.5f, false},
               {15, 1, 9, true},    {15, 2, 8.5f, true}, {15, 2, 9, false},
               {15, 3, 8.5f, true}, {15, 3, 9, false},   {24, 1, 9, true},
               {24, 2, 8.5f, true}, {24, 2, 9, false},   {24, 3, 9, true}};
  for (const auto& one : cases) {
    BossMonster& boss = Boss(one.boss, 30);
    // All are switched off before the one in question is set up, since another skill that began
    // first would keep the boss busy.
    for (SkillBase* skill : boss.skills) skill->IsSkillActive = false;
    SkillBase& skill = Skill(boss, one.slot);
    skill.skillData.Attack_Dis = 9;
    skill.skillData.CD_Time = 5;
    boss.IsAttack_Rate = true;
    // Without its agent the boss can't walk closer, which would turn a distance that is too far
    // into one that will do.
    boss._mesh_agent->Enable(false);
    // Chooses the target whose position the next line reads, so it has to come first.
    boss.DetectionTarget();
    boss.object->SetPosition(boss.PlayerRoleTarget->Position() + vec3(0, 0, one.away));
    // Switched on last. Before the move the boss stood elsewhere, and a skill with a long reach
    // might have begun from there.
    skill.IsSkillActive = true;
    // The rest that follows a skill serves as the sign that it has begun. Cases that must not
    // begin use up the whole .6 seconds.
    const bool begins = drive::Until([&] { return skill.IsSkillCD; }, .6f);
    EXPECT_EQ(begins, one.begins) << one.boss << '/' << one.slot << " from " << one.away;
    World::Destroy(boss.object);
    drive::Frames(1);
  }
}

TEST_F(NumberedBosses, AStunBringsTheVanishedBrideBack) {
  BossMonster& bride = Boss(2, 12);
  // While she has vanished her tag is Untagged. She gets there by a skill of her own, so the wait
  // is long.
  ASSERT_TRUE(drive::Until([&] { return bride.object->HasTag("Untagged"); }, 10));
  EXPECT_FALSE(bride._blood_obj->IsOn());
  // The stun comes in the middle of the skill, whose regular end would have shown her again. Tag,
  // life bar and model are checked one by one, as each is hidden separately.
  bride.Repel(CaptainPlace(), 2, nullptr);
  drive::Seconds(2);
  EXPECT_TRUE(bride.object->HasTag("MonsterBoss"));
  EXPECT_TRUE(bride._blood_obj->IsOn());
  EXPECT_TRUE(bride.object->Child("Model")->IsOn());
}

TEST_F(NumberedBosses, TheRamThrowsOneKegAtATime) {
  BossMonster& ram = Boss(3, 12);
  // Keeps the boss from acting by itself, so that a keg can only come from the clips played below.
  ram.is_ActivationState = false;
  for (const char* clip : {"Skill1", "Skill3"}) {
    ram.boss_Animator->Play(clip);
    EXPECT_TRUE(drive::Until([] { return World::First<Skill3Weapon>() != nullptr; }, 2)) << clip;
    EXPECT_EQ(World::All<Skill3Weapon>().size(), 1u) << clip;
    // The keg has to be gone before the next clip, or the first wait of the next round would find
    // the old one.
    EXPECT_TRUE(drive::Until([] { return World::First<Skill3Weapon>() == nullptr; }, 2)) << clip;
  }
}

TEST_F(NumberedBosses, AWhirlwindHurtsAllTheTimeAndItsGroundTellsSo) {
  BossMonster& boss = Boss(7, 30);
  boss.UpdateHp(-boss.TotleHp * 3 / 4);  // now it knows how to call one
  boss.Get<No7Skill_3>()->InstantiatetTornado();
  SceneObject& wind = *World::First<Skill3WeaponLogic>()->object;
  // Put right on the captain, so the test does not depend on where the wind wanders.
  wind.SetPosition(CaptainPlace());
  Captain()._role_hp = Captain()._role_max_hp = 1'000'000'000;
  // The life is copied when the lambda is made, so this must stay below the line that raises it. A
  // billion also keeps the captain alive while the wind goes on hurting.
  const auto isHurt = [life = Captain()._role_hp] { return Captain()._role_hp < life; };
  ASSERT_TRUE(drive::Until(isHurt, 1));
  EXPECT_GT(wind.Below<Zone>()->burns, 0) << "it looks like a blow that is still to come";
}

TEST_F(NumberedBosses, BladesHurtAsMuchAsTheirRowSays) {
  // The blow is larger than a 32-bit integer can hold (about 2.1 billion), so a damage that passes
  // through one on its way would show.
  constexpr int64_t kHard = 3'000'000'000, kMuch = 1'000'000'000'000;
  // Fills up the life, strikes, and gives shots .3 seconds to arrive. The loss is returned as a
  // float: 3 billion fits exactly, but its neighbours are 256 apart, so a difference of less than
  // 128 goes unnoticed.
  const auto lostBy = [](const std::function<void()>& blow) {
    Captain()._role_hp = Captain()._role_max_hp = kMuch;
    blow();
    drive::Seconds(.3f);
    return static_cast<float>(kMuch - Captain()._role_hp);
  };
  // The shot gets its data in the same frame in which it is made, before any time passes. The
  // returned Ref turns empty once the shot is destroyed, which tells below whether it has ended or
  // flies on.
  const auto shoot = [](const char* what, auto set) {
    SceneObject* shot = World::Instantiate(LoadTemplate(what), CaptainPlace() + vec3(0, 2, 6));
    set(*shot);
    return Ref<SceneObject>(shot);
  };
  BossMonster& bride = Boss(2, 5);
  for (SkillBase* skill : bride.skills) skill->IsSkillActive = false;
  bride.is_ActivationState = false;
  bride.FaceTarget();
  // A reference into the skill itself, so the new attack counts for the blow called next.
  DataStruct::BossSkillAttribute& row = Skill(bride, 1).skillData;
  row.Attack = kHard;
  EXPECT_EQ(lostBy([&] { bride.Get<No2Skill_1>()->Skill_1DamageLogic(); }), kHard);
  World::Destroy(bride.object);

  DataStruct::BossSkillAttribute knifeRow;
  knifeRow.Attack = kHard;
  knifeRow.Attack_Dis = 20;
  Ref<SceneObject> knife, arrow;
  EXPECT_EQ(lostBy([&] {
              knife = shoot("Prefab/Monster/Boss/Knife", [&](SceneObject& one) {
                one.Get<FlyKnifeLogic>()->SetSkillData(knifeRow, {0, 0, -1});
              });
            }),
            kHard);
  EXPECT_FALSE(knife);

  // The arrow takes the attributes of the monster, where the knife takes a skill row. It also
  // outlives its hit, while the knife is gone by then.
  DataStruct::MosterBaseAttribute archer;
  archer.Attack = kHard;
  EXPECT_EQ(lostBy([&] {
              arrow = shoot("Prefab/Monster/Boss/Arrow", [&](SceneObject& one) {
                one.Get<Boss9_Weapon>()->SetSkillData(archer, CaptainPlace());
              });
            }),
            kHard);
  EXPECT_TRUE(arrow) << "it flies on";
  drive::Seconds(.3f);
  EXPECT_FALSE(arrow);
}

// Of a skill that uses the weapon of the plain blow, the row counts all the same.
TEST_F(NumberedBosses, TheRowOfASkillSaysHowManyPlainBlowsItIsWorth) {
  constexpr int64_t kMuch = 1'000'000'000'000;
  // The strikes are called directly, without their clips. They capture nothing, which is what lets
  // them be plain function pointers.
  const struct {
    int boss, slot;
    void (*strikes)(BossMonster&);
  } cases[] = {
      {1, 1, [](BossMonster& boss) { boss.Get<No1Skill_1>()->Skill_1DamageLogic(); }},
      {1, 2, [](BossMonster& boss) { boss.Get<No1Skill_2>()->Skill_2DamageLogic(); }},
      {1, 3, [](BossMonster& boss) { boss.Get<No1Skill_3>()->Skill3_3DamageLogic(); }},
      {9, 2, [](BossMonster& boss) { boss.Get<No9Skill_2>()->Skill2DamageLogic(); }},
  };
  for (const auto& c : cases) {
    BossMonster& boss = Boss(c.boss, 4);
    boss.is_ActivationState = false;
    boss.FaceTarget();
    const int64_t plain = ReadMonsterTable::_Instance->GetDataByID(boss.baseAttribute.ID).Attack;
    // A skill's id is ten times the boss plus the slot: boss 9, slot 2 is row 92. It is a
    // reference into the table, and the attack written in the loop below must still be felt
    // although Learn has already run.
    auto& row = ReadBossSkillTable::_Instance->AllBossSkillDataDic[10 * c.boss + c.slot];
    boss.Learn(Skill(boss, c.slot), row);
    boss.AttackNumber *= 10;  // it came back to life
    for (const int64_t times : {1, 3}) {
      // The row counts relative to the plain attack in the monster table. With a plain attack of
      // 100 and an AttackNumber raised to 1000, a row of 300 is worth three blows and costs 3000,
      // not 300.
      row.Attack = times * plain;
      Captain()._harm_reduction_pro = 1;
      Captain()._role_hp = Captain()._role_max_hp = kMuch;
      // No time passes between the strike and the check, so the damage must be done within the
      // call.
      c.strikes(boss);
      EXPECT_EQ(kMuch - Captain()._role_hp, times * boss.AttackNumber) << c.boss << c.slot;
    }
    World::Destroy(boss.object);
    drive::Frames(1);
  }
}

TEST_F(NumberedBosses, ShotsStayAboveTheirRedLanes) {
  const struct {
    int boss, skill;  // 0: the plain blow
  } cases[] = {{2, 2}, {2, 3}, {9, 0}};
  // The captain is moved away during each case, so the place is kept to bring him back for the
  // next.
  const vec3 home = CaptainPlace();
  SceneObject* wall = World::New("Wall");  // a boss walks round it, shots fly over it
  wall->SetLayer(Layer::TransparentObj);
  wall->SetPosition(home + vec3(2, 1, 4));
  wall->Add<BoxCollider>()->size = {12, 2, 1};
  for (const auto& [key, slot] : cases) {
    BossMonster& boss = Boss(key, 9);
    for (SkillBase* skill : boss.skills) skill->IsSkillActive = false;
    // True holds back the plain blow. Only the case with skill 0 lets it through.
    boss.IsAttack_Rate = slot != 0;
    if (slot) {
      // Losing life can itself switch skills on, so the choice of the single active skill comes
      // after it.
      boss.UpdateHp(boss.TotleHp / 3 - boss.CurrentHp);
      for (SkillBase* skill : boss.skills) skill->IsSkillActive = skill == &Skill(boss, slot);
    }
    std::vector<const Zone*> lanes;  // copies, which stay
    size_t most = 0;
    const bool hasFlown = drive::Until(
        [&, key = key, slot = slot] {
          // Filled once, in the first frame that has lanes, and then left alone; otherwise the
          // copies would be found and copied again in the next frame.
          if (lanes.empty())
            for (const Zone* lane : World::All<Zone>())
              lanes.push_back(World::Instantiate(lane->object, lane->object->Position(),
                                                 lane->object->Rotation())
                                  ->Get<Zone>());
          const auto shots = World::All<StraightShot>();
          most = std::max(most, shots.size());
          // Once the shots are in the air their target steps aside, so that they are measured
          // along their whole way and not just up to a hit.
          if (!shots.empty()) Captain().object->SetPosition(home + vec3(30, 0, 0));  // it flies on
          for (const StraightShot* shot : shots) {
            float depth = -1;
            for (const Zone* lane : lanes)
              depth = std::max(depth, lane->Depth(shot->object->Position()));
            // Depth is taken from the lane that covers the shot best. The centre must lie at least
            // one radius inside, so that the whole ball is over red ground: a radius of .5 at a
            // depth of .4 would stick out.
            EXPECT_GE(depth, shot->Get<SphereCollider>()->radius) << key << '/' << slot;
          }
          return most > 0 && shots.empty();
        },
        10);
    EXPECT_TRUE(hasFlown) << key << '/' << slot;
    // One lane for each shot that was in the air at the same time.
    EXPECT_EQ(most, lanes.size());
    // The copies don't end by themselves, and the next case would take them for lanes of its own.
    for (const Zone* lane : lanes) World::Destroy(lane->object);
    World::Destroy(boss.object);
    Captain().object->SetPosition(home);
    drive::Frames(2);
  }
}

TEST_F(NumberedBosses, TheArcherNeedsHisSwordToThrustAndHitsEverybodyOnce) {
  auto& archer = static_cast<BossMonsterChild&>(Boss(9, 9));
  archer.IsAttack_Rate = true;
  SkillBase &draw = Skill(archer, 1), &thrust = Skill(archer, 3);
  // The thrust may begin as far as its flag goes, yet for two seconds it must not, because the
  // sword is not drawn.
  thrust.IsSkillActive = true;
  drive::Seconds(2);
  EXPECT_FALSE(thrust.IsSkillCD);
  draw.IsSkillActive = true;
  ASSERT_TRUE(drive::Until(
      [&] { return archer.CurrentBossWeaponState == BossMonsterChild::BossWeaponState::Sword; },
      5));
  EXPECT_FALSE(thrust.IsSkillCD);
  Captain()._role_hp = Captain()._role_max_hp = archer.AttackNumber * 100;
  ASSERT_TRUE(drive::Until([&] { return thrust.IsSkillCD; }, 5));
  drive::Seconds(3);
  // The loss equals one thrust exactly. A second hit in the same thrust would double it, and plain
  // blows are held back by IsAttack_Rate.
  EXPECT_EQ(Captain()._role_hp, archer.AttackNumber * 100 - thrust.skillData.Attack);
  EXPECT_EQ(archer.CurrentBossState, BossMonster::BossState::Normal);
}

TEST_F(NumberedBosses, AStunEndsASkillAndItGoesOnAfterwards) {
  Ref<BossMonster> boss = &Boss(1, 12);
  ASSERT_TRUE(
      drive::Until([&] { return boss->CurrentBossState == BossMonster::BossState::Skill; }, 10));
  boss->Repel(CaptainPlace(), 2, nullptr);
  drive::Seconds(1);
  EXPECT_FALSE(boss->is_ActivationState);
  // Taken one second after the stun, so that the push itself is over and only walking would show.
  const vec3 place = boss->object->Position();
  drive::Seconds(2);
  EXPECT_NEAR(glm::distance(boss->object->Position(), place), 0, .01f);
  EXPECT_TRUE(
      drive::Until([&] { return boss->CurrentBossState == BossMonster::BossState::Skill; }, 15));
}

TEST_F(NumberedBosses, WithoutRowsForTheirSkillsTheyFightOn) {
  auto& rows = ReadBossSkillTable::_Instance->AllBossSkillDataDic;
  // Rows 11 to 13 belong to boss 1. They must go before it is made, as it looks for them then;
  // each one missing reports an error, hence three.
  for (int id = 11; id <= 13; id++) rows.Remove(id);
  ExpectError("there is no skill", 3);
  BossMonster& boss = Boss(1, 5);
  const int64_t life = Captain()._role_hp;
  EXPECT_TRUE(drive::Until([&] { return Captain()._role_hp < life; }, 5));
  boss.UpdateHp(-boss.TotleHp);
  EXPECT_TRUE(boss._is_death);
}

TEST_F(NumberedBosses, InEscapesTheyComeBackTenTimesAsStrong) {
  BossMonster& boss = Boss(1, 40);
  // Set before the death, which is when it matters: in an escape the death is no kill, and within
  // 2.1 seconds the boss stands again with ten times its life.
  Battle()._now_play_type = DataStruct::PlayType::ESCAPE;
  const int64_t life = boss.TotleHp;
  const int kills = Battle()._kill_Boss;
  boss.UpdateHp(-life);
  EXPECT_TRUE(boss._is_death);
  drive::Seconds(2.1f);
  EXPECT_EQ(boss.CurrentHp, 10 * life);
  EXPECT_EQ(boss.Get<BossBlood>()->now_blood, 10 * life);
  EXPECT_TRUE(boss.Get<BossBlood>()->Blood_Obj->IsOn());
  EXPECT_EQ(boss.CurrentBossState, BossMonster::BossState::Normal);
  EXPECT_EQ(Battle()._kill_Boss, kills);
}

// ---------------------------------------------------------------------------------- the vampire
TEST_F(NumberedBosses, TheVampireLetsGoOfTheDead) {
  auto& skill = *Boss(3091, 8).Get<No10Skill_1>();
  ASSERT_TRUE(drive::Until([&] { return skill.IsSuckBlood; }, 5));
  // Twice the full life is deadly to each of the squad, so nobody is left to hold on to.
  for (RoleController* hero : SoldierMgr::Squad()) hero->HitPlayer(hero->_role_max_hp * 2, false);
  drive::Frames(4);
  EXPECT_FALSE(skill.IsSuckBlood);
}

TEST_F(NumberedBosses, TheVampireDrainsAllAroundItUntilTheyAreFarAway) {
  BossMonster& boss = Boss(3091, 8);
  auto& skill = *boss.Get<No10Skill_1>();
  ASSERT_TRUE(drive::Until([&] { return skill.IsSuckBlood; }, 5));
  // One line for each of the squad, not just for the captain.
  EXPECT_EQ(skill.lineRenderers.size(), SoldierMgr::Squad().size());
  Captain()._role_hp = Captain()._role_max_hp = 1'000'000'000;
  const int64_t life = Captain()._role_hp;
  drive::Seconds(1);
  // Ten draughts in a second, give or take one: with an attack of 50 the loss must lie between 450
  // and 550.
  EXPECT_NEAR(static_cast<double>(life - Captain()._role_hp),
              10 * static_cast<double>(skill.skillData.Attack),
              static_cast<double>(skill.skillData.Attack));
  EXPECT_TRUE(skill.IsSuckBlood);
  boss.object->SetPosition(CaptainPlace() + vec3(0, 0, 30));
  drive::Frames(3);
  EXPECT_FALSE(skill.IsSuckBlood);
  EXPECT_TRUE(skill.IsSkillCD);
  EXPECT_TRUE(
      drive::Until([&] { return boss.CurrentBossState == BossMonster::BossState::Normal; }, 2));
}

TEST_F(NumberedBosses, NobodyAimsAtAPuddle) {
  BossMonster& boss = Boss(3091, 30);
  boss.UpdateHp(-boss.TotleHp / 2);
  ASSERT_TRUE(drive::Until([&] { return boss.object->HasTag("Untagged"); }, 5));
  // It stays a puddle for about two seconds: not over after 1.9, over after 2.1. Its speed must
  // then be the one of its row again.
  drive::Seconds(1.9f);
  EXPECT_TRUE(boss.object->HasTag("Untagged"));
  drive::Seconds(.2f);
  EXPECT_TRUE(boss.object->HasTag("MonsterBoss"));
  EXPECT_EQ(boss.moveSpeed(), boss.baseAttribute.Speed);
}

TEST_F(NumberedBosses, ShadowsFightForTheVampireAndGoWithIt) {
  BossMonster& boss = Boss(3091, 12);
  for (RoleController* hero : SoldierMgr::Squad())
    hero->_role_hp = hero->_role_max_hp = 1'000'000'000;
  for (const int slot : {1, 2}) {
    // Done before the life falls, so that at a tenth of it the third skill is the one to begin.
    Skill(boss, slot).SkillIDMark = 0;
    Skill(boss, slot).IsSkillActive = false;
  }
  boss.UpdateHp(-boss.TotleHp * 9 / 10);
  auto& skill = *boss.Get<No10Skill_3>();
  // Includes the vampire but not its shadows. That is why two more are expected now, and one fewer
  // than this at the end, when all three are gone.
  const int alive = Spawner().monster_life_number();
  ASSERT_TRUE(drive::Until([&] { return skill.IsPlaySkill; }, 5));
  ASSERT_EQ(skill.ShadowBossList.size(), 2u);
  EXPECT_EQ(Spawner().monster_life_number(), alive + 2);
  const Ref<ShadowMonster> first = skill.ShadowBossList[0]->Get<ShadowMonster>();
  const Ref<ShadowMonster> second = skill.ShadowBossList[1]->Get<ShadowMonster>();
  // Ten times the life the vampire has now, not of its full life. The margin leaves room for
  // rounding.
  EXPECT_NEAR(static_cast<double>(first->TotleHp), 10 * static_cast<double>(boss.CurrentHp), 100);
  EXPECT_FALSE(first->_is_reward);

  first->object->SetPosition(CaptainPlace() + vec3(0, 0, 8));
  auto& drain = *first->Get<ShadowSkill>();
  const int64_t life = boss.CurrentHp;
  ASSERT_TRUE(drive::Until([&] { return drain.TempSuckBloodNumber > 0; }, 12));
  // From here only the first shadow can have brought the vampire life.
  second->Get<ShadowSkill>()->IsSkillActive = false;
  first->UpdateHp(-first->TotleHp / 30);  // it is made of smoke
  EXPECT_TRUE(first->_is_death);
  drive::Seconds(1.2f);
  EXPECT_GT(boss.CurrentHp, life);
  // One shadow still fights, so the vampire must not get up yet although it has been healed.
  EXPECT_EQ(boss.CurrentBossState, BossMonster::BossState::Skill);

  boss.UpdateHp(-boss.TotleHp);
  drive::Seconds(1.2f);
  EXPECT_FALSE(second);
  EXPECT_EQ(Spawner().monster_life_number(), alive - 1);
}

// Both skills may be due at one moment. It must not wake up because it was a puddle before.
TEST_F(NumberedBosses, TheVampireSleepsAsLongAsItsShadowsFight) {
  BossMonster& boss = Boss(3091, 20);
  boss.UpdateHp(-boss.TotleHp * 9 / 10);
  ASSERT_TRUE(drive::Until([&] { return boss.Get<No10Skill_3>()->IsPlaySkill; }, 9));
  drive::Frames(2);
  const vec3 bed = boss.object->Position();
  // Three seconds in small steps, longer than the two a puddle lasts, so that an end of the puddle
  // that wakes the sleeper falls into this time.
  for (int i = 0; i < 30; i++) {
    drive::Seconds(.1f);
    ASSERT_EQ(boss.CurrentBossState, BossMonster::BossState::Skill) << i;
  }
  EXPECT_EQ(boss.object->Position(), bed);
}

// ------------------------------------------------------------------------------ mines and shells
TEST_F(NumberedBosses, MinesTickBeforeTheyBurst) {
  const struct {
    const char* name;
    int64_t damage;
  } cases[] = {{"Mine", 70}, {"LooseMine", 18}};  // the loose one a share of it
  for (const auto& one : cases) {
    Captain()._role_hp = Captain()._role_max_hp = 1'000'000;
    SceneObject* made =
        World::Instantiate(LoadTemplate(std::string("Prefab/Monster/Boss/") + one.name),
                           CaptainPlace() + vec3(0, 0, 9));
    auto& mine = *made->Get<Skill2LandMineMove>();
    mine.skillData.Attack = 70;
    mine.skillData.Attack_Range = 4;
    mine.SetTargetAndMove(CaptainPlace());
    // The burst must fall between 2.6 and 3 seconds after the mine was sent off. The captain
    // stands at its goal.
    drive::Seconds(2.6f);
    EXPECT_EQ(Captain()._role_hp, 1'000'000);
    drive::Seconds(.4f);
    EXPECT_EQ(Captain()._role_hp, 1'000'000 - one.damage) << one.name;
  }
}

TEST_F(NumberedBosses, TheMinerDropsThreeMinesThatFollowHisLeap) {
  BossMonster& boss = Boss(15, 12);
  for (const int slot : {1, 2}) Skill(boss, slot).IsSkillActive = false;
  boss._skill_attack_scale = 50;  // as strong as the battle
  boss.UpdateHp(-boss.TotleHp * 7 / 10);
  // The loss of life above may have switched the second skill on again, so it is switched off once
  // more.
  Skill(boss, 2).IsSkillActive = false;
  const auto mines = [] { return World::Find("AllBullet")->AllBelow<Skill3LandMineMove>(); };
  ASSERT_TRUE(drive::Until([&] { return !mines().empty(); }, 15));
  ASSERT_EQ(mines().size(), 3u);
  const int64_t leap = Skill(boss, 3).skillData.Attack;
  // The scale of 50 was set before the life fell, and the skill must have taken it up: a leap of
  // over 5000.
  EXPECT_GT(leap, 50 * 100);
  for (const Skill3LandMineMove* mine : mines()) EXPECT_EQ(mine->skillData.Attack, leap);
}
