// Bosses whose skills are components: which rows they take, where their blows land, how far they
// keep away, and what their buffs, areas and moves do.
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Log.h"
#include "engine/render/Marks.h"
#include "game/bosses/pieces/BlowSkills.h"
#include "game/bosses/pieces/BossAnimatorController.h"
#include "game/bosses/pieces/BossBuffBase.h"
#include "game/bosses/pieces/BuffSkills.h"
#include "game/bosses/pieces/DamageCatch.h"
#include "game/bosses/pieces/DashSkills.h"
#include "game/bosses/pieces/FireBallSkill.h"
#include "game/bosses/pieces/FireCircleSkill.h"
#include "game/bosses/pieces/HideInGroundAndSphereShowSkill.h"
#include "game/bosses/pieces/KeepDamageSkills.h"
#include "game/bosses/pieces/PullRolesToSelfSkill.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadBossSkillTable.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Sounds.h"
#include "tests/support/Street.h"

using namespace BossNew;

namespace {

// Builds bosses from single skill components on a bare prefab, with table rows the fixture writes
// itself, and checks rows, hits, buffs and moves. Boss() fills the monster row, lets the test
// attach its pieces and only then calls InitAttribute, which brings rows and pieces together. Most
// tests then start a skill, a buff or a clip event by hand and compare what Lost() reports before
// and after, since it adds up over a test. The lunges are the exception: they use whole bosses
// from their prefabs.
constexpr int kRow = 5, kSkill = 90;  // of the tables; skills 90 to 92

class SkillBosses : public StreetOfWounds {
 protected:
  // Writes the three rows anew before each test. They differ only in ID and Type, so each skill
  // finds its own row.
  void SetUp() override {
    StreetOfWounds::SetUp();
    for (int id = kSkill; id < kSkill + 3; id++)
      ReadBossSkillTable::_Instance->AllBossSkillDataDic[id] = {.ID = id,
                                                                .Type = id,
                                                                .HP_Pro = 1,
                                                                .Attack = 100,
                                                                .Attack_Dis = 20,
                                                                .Attack_Range = 6,
                                                                .Attack_Width = 4,
                                                                .Duration = 2,
                                                                .CD_Time = 10};
  }

  // Wears the skills that `wear` adds. Asleep: tests tell it what to do.
  static BossController& Boss(vec3 place, const std::vector<int>& rows,
                              const std::function<void(SceneObject&)>& wear = {}) {
    // A reference into the table. The assignment replaces the whole row, and with it the skill
    // list of an earlier boss, so ids don't pile up when a test makes several.
    auto& row = ReadMonsterTable::_Instance->AllMonsterDataDic[kRow];
    row = {.ID = kRow,
           .Key = kRow,
           .Type = DataStruct::MonsterType::Boss,
           .Attack = 90,
           .HP = 900,
           .Speed = 4,
           .Run_Speed = 8,
           .Size = 1,
           .Attack_Range = 6,
           .Hit_Range = 8,
           .Run_Range = 20};
    for (int id : rows) row.AllowLoadSkillID.Add(id);
    SceneObject* made = World::Instantiate(LoadTemplate("Prefab/Monster/SkillBoss"), place, kNoTurn,
                                           World::Find("Monster"));
    // The pieces must be on the object before InitAttribute looks for them.
    if (wear) wear(*made);
    BossController& boss = *made->Get<BossController>();
    boss.InitAttribute(kRow);
    return boss;
  }
  // Two skills of one boss need different states, so a second one has to be given its own; the
  // default is Skill_1 for all.
  template <class Skill>
  static Skill& Wear(SceneObject& boss, int id, BossState state = BossState::Skill_1) {
    Skill& skill = *boss.Add<Skill>();
    skill.m_Id = id;
    skill.m_SkillState = state;
    return skill;
  }
};

}  // namespace

TEST_F(SkillBosses, TakeTheRowOfTheirKindAndSurviveBadOnes) {
  ExpectError("no skill 4711", 1);
  ExpectError("another skill has its state", 1);
  // Of the three ids asked for, 4711 has no row and the second piece has the state of the first,
  // which makes the two errors. The third piece is not asked for and is left out in silence.
  BossController& boss = Boss({0, 0, 30}, {kSkill, 4711, kSkill + 1}, [](SceneObject& one) {
    Wear<OnlySetAttackSkill>(one, kSkill);
    Wear<OriginAttackSkill>(one, kSkill + 1);  // of the same state
    Wear<GhostSprintSkill>(one, kSkill + 2, BossState::Skill_2);
  });
  ASSERT_EQ(boss.m_Skills.size(), 1u);
  EXPECT_EQ(boss.m_Skills[0]->data.ID, kSkill);
  EXPECT_TRUE(boss.m_AnimatorController);

  // Divides by 3: 900 life becomes 300, an attack of 90 becomes 30, and the skill's 100 becomes 33
  // as the fraction is dropped. The base attributes keep their 90.
  boss.ChangeAttribute(3);
  EXPECT_EQ(boss.CurrentHp, 300);
  EXPECT_EQ(boss.AttackNumber, 30);
  EXPECT_EQ(boss.baseAttribute.Attack, 90);
  EXPECT_EQ(boss.m_Skills[0]->data.Attack, 33);
}

TEST_F(SkillBosses, BlowsLandWhereTheSkillAims) {
  using Clip = BossAnimatorController;
  // The angle counts to each side. A hero at (1.3, 2.7) is about 26 degrees off: inside 30, but
  // outside the 20 that one case passes itself. The plain blow ignores it and still reaches 55
  // degrees.
  BossController& boss = Boss({0, 0, 30}, {kSkill}, [](SceneObject& one) {
    Wear<OnlySetAttackSkill>(one, kSkill).m_HitAngle = 30;
  });
  auto& clip = static_cast<Clip&>(*boss.m_AnimatorController);
  const auto narrow = [](Clip& c) { c.SphereHitAtAngle(20); };
  const struct {
    const char* what;
    BossState state;
    std::function<void(Clip&)> blow;
    vec3 hero;  // from the boss, who looks along z
    float ahead = 0;
    bool hits;
  } cases[] = {
      {"a blow, 55 degrees off", BossState::Attack, &Clip::SphereHit, {3.3f, 0, 2.3f}, 0, true},
      {"a skill, 55 degrees off", BossState::Skill_1, &Clip::SphereHit, {3.3f, 0, 2.3f}, 0, false},
      {"a skill, 25 degrees off", BossState::Skill_1, &Clip::SphereHit, {1.3f, 0, 2.7f}, 0, true},
      {"20 degrees only", BossState::Skill_1, narrow, {1.3f, 0, 2.7f}, 0, false},
      {"a box around it", BossState::Skill_1, &Clip::RectHit, {0, 0, 5}, 0, false},
      {"a box ahead of it", BossState::Skill_1, &Clip::RectHit, {0, 0, 5}, .5f, true},
      {"beside that box", BossState::Skill_1, &Clip::RectHit, {3.5f, 0, 5}, .5f, false},
      {"a dead boss", BossState::Die, &Clip::SphereHit, {0, 0, 2}, 0, false}};
  for (const auto& one : cases) {
    // Moves the boss and not the hero, so that the hero ends up at the offset of the case, seen
    // from a boss who looks along z.
    boss.object->SetPosition(CaptainPlace() - one.hero);
    boss.object->SetForward(kForward);
    boss.m_State = one.state;
    clip.m_IsSelfOriginPoint = true;
    // A hero 5 ahead is out of the box as long as it is centred on the boss, and inside once its
    // centre moves ahead by .5.
    clip.m_HitCenterForwardOffset = one.ahead;
    const int64_t before = Lost();
    one.blow(clip);
    EXPECT_EQ(Lost() > before, one.hits) << one.what;
  }
}

TEST_F(SkillBosses, ShootersKeepTheirDistance) {
  // From 9 it runs up to its prey, at 5 it is ready, and at 3, nearer than the 4 set below, it
  // runs back to a point 6 away. A goal of -1 means that none is checked.
  const struct {
    float away;
    BossState then;
    float goesTo;  // from its prey
  } cases[] = {{9, BossState::Run, 0}, {5, BossState::Ready, -1}, {3, BossState::Run, 6}};
  for (const auto& one : cases) {
    BossController& boss = Boss(CaptainPlace() + vec3(0, 0, one.away), {});
    boss.m_BackDistanc = 4;
    boss.object->SetForward({0, 0, -1});
    boss.ActivationMonster();
    // Called by hand instead of letting time run, so that the distance of the case still holds
    // when the state is judged.
    boss.Update();
    boss.Update();
    EXPECT_EQ(boss.m_State, one.then) << one.away;
    if (one.goesTo >= 0)
      EXPECT_NEAR(glm::distance(boss._mesh_agent->Destination(), CaptainPlace()), one.goesTo, .3f);
    World::Destroy(boss.object);
    drive::Frames(1);
  }
}

TEST_F(SkillBosses, GroundHurtsInTicksAndHidesItself) {
  SceneObject* ground = World::New("Ground");
  // Hidden while its parts are added and set, so that it starts with all its values when it is
  // shown.
  ground->Show(false);
  ground->SetPosition(CaptainPlace());
  ground->Add<CatchDataBase>()->m_Damage = 7;
  DamageCatch& area = *ground->Add<DamageCatch>();
  area.m_DamageAt = DamageCatch::DamageAtType::父节点;
  area.m_SetDamage = true;
  ground->Show(true);
  drive::Seconds(.5f);
  EXPECT_TRUE(ground->IsOn());
  drive::Seconds(2);
  EXPECT_FALSE(ground->IsOn());
  const int64_t lost = Lost();
  // At least two ticks of 7, and nothing but whole ticks.
  EXPECT_GE(lost, 14);
  EXPECT_EQ(lost % 7, 0);
  ground->Show(true);
  drive::Seconds(2);
  // Shown again, it must start over and hurt as much as before, one tick less at most: after 14
  // the sum must reach 21.
  EXPECT_GE(Lost(), 2 * lost - 7);
}

TEST_F(SkillBosses, ABuffGoesByItself) {
  BossController& boss = Boss({0, 0, 30}, {});
  Ref<BossBuffBase> buff = boss.object->Add<BossBuffBase>();
  buff->Init(&boss, 2, BossState::Skill_1);
  drive::Seconds(1.9f);
  EXPECT_TRUE(buff);
  drive::Seconds(.2f);
  EXPECT_FALSE(buff);
}

// Who stands at the boss is as safe as who has left.
TEST_F(SkillBosses, AFireRingBurnsBetweenItsEdgesAndGrows) {
  // Both edges move out by 2 a second, from 3 and 7 to 7 and 11 after two seconds. So at 2 nobody
  // is ever hurt, at 5 only at the beginning, and at 9 only once the ring has come that far.
  for (const auto& [away, hurtAtOnce, hurtLater] :
       {std::tuple{2.f, false, false}, {5.f, true, false}, {9.f, false, true}}) {
    BossController& boss = Boss(CaptainPlace() - vec3(0, 0, away), {});
    FireCircleBuff& ring = *boss.object->Add<FireCircleBuff>();
    ring.Init(&boss, 3, BossState::Skill_1);
    ring.m_Damage = 10;
    ring.m_DamageRange = 7;
    ring.m_NoDamageRange = 3;
    ring.m_Speed = 2;
    int64_t before = Lost();
    drive::Seconds(.5f);
    EXPECT_EQ(Lost() > before, hurtAtOnce) << away;
    drive::Seconds(1.5f);
    // Taken anew, so that the damage of the first half second does not count for the later one.
    before = Lost();
    drive::Seconds(.8f);
    EXPECT_EQ(Lost() > before, hurtLater) << away;
    World::Destroy(boss.object);
    drive::Frames(1);
  }
}

TEST_F(SkillBosses, AJetHurtsWhatIsBeforeItWhileItIsOn) {
  BossController& boss = Boss(CaptainPlace() - vec3(0, 0, 4), {});
  boss.object->SetForward(kForward);
  // A boss that is asleep loses its jet, so this one has to be awake, and it is kept from walking
  // or striking by the next line.
  boss.is_ActivationState = true;
  boss.m_DontMoveAndAttack = true;
  Ref<KeepDamageBuff> jet = boss.object->Add<KeepDamageBuff>();
  jet->Init(&boss, 1, {.damage = 10, .angle = 60, .radius = 6, .turns = false}, nullptr);
  // Longer than the one second the jet is given, to show that this second only runs while it is
  // enabled.
  drive::Seconds(1.5f);
  EXPECT_EQ(Lost(), 0);
  ASSERT_TRUE(jet) << "it does not count down while it is off";
  EXPECT_EQ(boss.boss_Animator->GetFloat("IsSkill"), 1);
  jet->Enable(true);
  drive::Seconds(.5f);
  const int64_t lost = Lost();
  EXPECT_GT(lost, 0);
  // The cone is 60 degrees wide, 30 to each side, so a turn of 40 leaves the hero outside. The jet
  // has been on for .8 of its second when this is checked, so it is the angle that spares him and
  // not its end.
  boss.object->SetForward(AngleAxis(40, kUp) * kForward);
  drive::Seconds(.3f);
  EXPECT_EQ(Lost(), lost);
  drive::Seconds(.5f);
  EXPECT_FALSE(jet);
  EXPECT_EQ(boss.boss_Animator->GetFloat("IsSkill"), 0);
}

// Behind it the ground burns on, also after it has gone.
TEST_F(SkillBosses, ATrailHurtsWhoStepsIntoIt) {
  SceneObject* ash = World::Instantiate(LoadTemplate("Prefab/Monster/Boss/Ash"));
  // This one is only the pattern for the trail; shown, it would burn by itself.
  ash->Show(false);
  BossController& boss = Boss(CaptainPlace(), {kSkill}, [&](SceneObject& one) {
    Wear<BuffAddSkill>(one, kSkill).m_TrailBuffPrefab = ash;
  });
  boss.m_Skills[0]->PlaySkill();
  drive::Seconds(.5f);
  // The boss leaves, so that what hurts from now on is the ground it left behind.
  boss.object->SetPosition({0, 0, 60});
  const int64_t before = Lost();
  drive::Seconds(1);
  EXPECT_GT(Lost(), before);
  // Long enough for the trail to end as well. After that the loss must stand still.
  drive::Seconds(4);
  const int64_t after = Lost();
  drive::Seconds(1);
  EXPECT_EQ(Lost(), after);
}

TEST_F(SkillBosses, AStunEndsTheJet) {
  BossController& boss = Boss(CaptainPlace() - vec3(0, 0, 4), {});
  boss.object->SetForward(kForward);
  Ref<KeepDamageBuff> jet = boss.object->Add<KeepDamageBuff>();
  jet->Init(&boss, 5, {.damage = 10, .radius = 6}, nullptr);
  // The jet would have five seconds, but it ends at once and without a single hit, because its
  // boss is asleep.
  jet->Enable(true);  // it was never woken
  drive::Seconds(.3f);
  EXPECT_FALSE(jet);
  EXPECT_EQ(Lost(), 0);
}

TEST_F(SkillBosses, TheLoopOfABossEndsWithItUnlessAnotherHasItToo) {
  World::New("Sounds")->Add<EffectSoundManager>();
  drive::Frames(2);
  BossController& first = Boss({0, 0, 30}, {});
  BossController& second = Boss({9, 0, 30}, {});
  for (BossController* boss : {&first, &second})
    boss->m_AnimatorController->PlaySustainAudio("boss冲锋");
  first.UpdateHp(-first.TotleHp);
  // Its clip may come to another sound in the very frame of its death.
  first.m_AnimatorController->PlaySustainAudio("boss毒液喷射");
  // The dead boss has let go of this loop already. Stopping it once more must not take it from the
  // second boss, who still plays it, and the other loop asked for after death must not start.
  first.m_AnimatorController->StopSustainAudio("boss冲锋");
  drive::Frames(2);
  EXPECT_EQ(LoopsHeard(), std::vector<std::string>{"boss冲锋"}) << "of the second";
  World::Destroy(second.object);
  drive::Frames(2);
  EXPECT_EQ(LoopsHeard(), std::vector<std::string>());
}

TEST_F(SkillBosses, AResetLeavesTheFirstSkillWithoutRest) {
  BossController& boss = Boss({0, 0, 30}, {kSkill, kSkill + 1}, [](SceneObject& one) {
    Wear<OnlySetAttackSkill>(one, kSkill);
    Wear<ResetCDSkill>(one, kSkill + 1, BossState::Skill_2);
  });
  drive::Seconds(3);  // it comes out of the ground
  // Put to rest by hand, so that the zero below can only come from the reset.
  boss.m_Skills[0]->m_NeedTime = 9;
  boss.m_Skills[1]->PlaySkill();
  drive::Seconds(.1f);
  EXPECT_EQ(boss.m_Skills[0]->m_NeedTime, 0);
  EXPECT_EQ(boss.m_State, BossState::Idle) << "it has no clip";
  // The reset works for a while and not just once, so the test waits for its end. Then a rest of 9
  // must run down normally and still be over 8 after half a second.
  drive::Seconds(2);
  boss.m_Skills[0]->m_NeedTime = 9;
  drive::Seconds(.5f);
  EXPECT_GT(boss.m_Skills[0]->m_NeedTime, 8);
}

// Also where a house stops them or turns them aside.
TEST_F(SkillBosses, LungesEndWhereTheGroundIsRed) {
  constexpr float kAway = 12, kNearby = .3f;
  const vec3 home = CaptainPlace();
  // The house stands halfway, at 6 of 12. A width of 0 leaves it without a collider, so the lunge
  // goes through; the others have to stop it, also when they are narrow or stand aslant.
  const struct {
    float wide, aslant;
    bool stops;
  } houses[] = {{0, 0, false}, {10, 0, true}, {10, 30, true}, {2, 0, true}, {2, 30, true}};
  for (const int key : {302, 309})
    for (const auto& [wide, aslant, stops] : houses) {
      SCOPED_TRACE(fmt::format("boss {}, a house of {}, {} degrees", key, wide, aslant));
      SceneObject* house = World::New("House");
      house->SetLayer(Layer::TransparentObj);
      house->SetPosition(home + vec3(0, 2, kAway / 2));
      house->SetRotation(AngleAxis(aslant, kUp));
      if (wide > 0) house->Add<BoxCollider>()->size = {wide, 4, 2};
      int row = 0;
      for (const auto& [id, one] : ReadMonsterTable::_Instance->AllMonsterDataDic)
        if (one.Key == key && one.Type == DataStruct::MonsterType::Boss) row = id;
      SceneObject* made =
          Spawner().Send(LoadTemplate("Prefab/Monster/Boss/Boss_" + std::to_string(key)),
                         home + vec3(0, 0, kAway), row);
      BossController& boss = *made->Get<BossController>();
      // Keeps the boss from starting a skill of its own, whose red ground would be taken for that
      // of the lunge.
      for (SkillPiece* skill : boss.m_Skills) skill->m_NeedTime = 99;
      const auto isFree = [&] { return boss.m_FollowTarget && boss.m_State == BossState::Run; };
      ASSERT_TRUE(drive::Until(isFree, 9));
      // It has been running while the test waited, so place and direction are set again right
      // before the lunge.
      made->SetPosition(home + vec3(0, 0, kAway));
      made->SetForward(-kForward);
      static_cast<SkillPiece&>(*boss.Get<MoveAttackSkill>()).PlaySkill();
      ASSERT_TRUE(drive::Until([] { return !World::All<Zone>().empty(); }, 1));
      const Ref<Zone> red = World::First<Zone>();
      // Read while the zone still exists. Its disappearance is the sign that the lunge is over,
      // and the Ref is empty then.
      const vec3 end = red->object->Position();
      ASSERT_TRUE(drive::Until([&] { return !red; }, 3));
      EXPECT_LT(glm::distance(made->Position(), end), kNearby);
      // Stopped means still on the far side of the middle of the house; otherwise it has come past
      // it.
      EXPECT_EQ(made->Position().z > home.z + kAway / 2, stops);
      World::Destroy(made);
      World::Destroy(house);
      drive::Frames(2);
    }
}

TEST_F(SkillBosses, PullTheirPreyToTheirFeet) {
  BossController& boss = Boss(CaptainPlace() - vec3(0, 0, 5), {kSkill},
                              [](SceneObject& one) { Wear<PullRolesToSelfSkill>(one, kSkill); });
  static_cast<SkillPiece&>(*boss.m_Skills[0]).PlaySkill();
  // Stands for the event in the clip that does the pulling, so the test need not wait for it.
  boss.m_AnimatorController->PlaySkillAction();
  drive::Seconds(.3f);
  EXPECT_NEAR(FromCaptain(boss), 2, .3f);

  // Not into a wall or behind it, from where there may be no way out.
  boss.object->SetPosition(CaptainPlace() - vec3(0, 0, 5));
  boss.object->SetForward(kForward);
  SceneObject* wall = World::New("Wall");
  wall->SetLayer(Layer::TransparentObj);
  // The wall's near face is 1 ahead of the boss, so the usual place, 2 ahead, would lie behind it.
  // The hero must end on the boss's side, less than .6 ahead and thus .4 clear of the wall.
  wall->SetPosition(boss.object->Position() + vec3(0, 0, 1.2f));
  wall->Add<BoxCollider>()->size = {8, 4, .4f};
  boss.m_AnimatorController->PlaySkillAction();
  drive::Seconds(.3f);
  EXPECT_LT(CaptainPlace().z, wall->Position().z - .6f);
}
