// A zombie from the ground to its death.
#include <gtest/gtest.h>

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/Audio.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/Enemies.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Street.h"

using DataStruct::PlayType;
using DataStruct::RoleType;

namespace {
constexpr int64_t kMortal = 1'000'000;
class ZombieLife : public Street {};
}  // namespace

TEST_F(ZombieLife, NothingHurtsItUntilItIsOut) {
  CommonMonsterBase& zombie = Zombie(15);
  EXPECT_EQ(zombie._hp, 60);
  drive::Seconds(3.1f);
  zombie.MonsterBeHit(20, RoleType::Role_Medic, 0);
  EXPECT_EQ(zombie._hp, 60);
  drive::Seconds(.2f);
  zombie.MonsterBeHit(20, RoleType::Role_Medic, 0);
  EXPECT_EQ(zombie._hp, 40);
  zombie.DeepenDamage(2, 1);
  zombie.MonsterBeHit(5, RoleType::Role_Medic, 0);
  EXPECT_EQ(zombie._hp, 30);
  drive::Seconds(1.1f);
  zombie.MonsterBeHit(5, RoleType::Role_Medic, 0);
  EXPECT_EQ(zombie._hp, 25);
  zombie.MonsterBeHit(-7, RoleType::Role_Medic, 0);  // a share of what it has left
  EXPECT_EQ(zombie._hp, 23);
}

// As by a squad that runs into its zone.
TEST_F(ZombieLife, WokenInTheGroundItDoesNotGlideOutOfIt) {
  CommonMonsterBase& zombie = Zombie(15);
  const float away = FromCaptain(zombie);
  drive::Seconds(1);
  zombie.ActivationMonster();
  drive::Seconds(1.6f);
  EXPECT_EQ(FromCaptain(zombie), away);
  drive::Seconds(1);
  EXPECT_LT(FromCaptain(zombie), away - 1);
}

TEST_F(ZombieLife, OnlySomeGunsPushItBack) {
  for (int hero = 1; hero <= 14; hero++) {
    CommonMonsterBase& zombie = Zombie(16);
    ComeOut();
    const float before = FromCaptain(zombie);
    zombie.MonsterBeHit(1, static_cast<RoleType>(hero), 4);
    drive::Frames(11);
    const bool pushes = hero == 1 || hero == 3 || hero == 5 || hero == 7 || hero == 8;
    EXPECT_EQ(FromCaptain(zombie) > before + 2, pushes) << "hero " << hero;
    World::Destroy(zombie.object);
  }
}

TEST_F(ZombieLife, EveryKillerEndsItAndCountsOnce) {
  for (int hero = 1; hero <= 15; hero++) {
    const RoleType killer = hero == 15 ? RoleType::No_Role : static_cast<RoleType>(hero);
    for (int again = 0; again < 4; again++) {  // bursts or falls
      const int kills = Battle().GetAllKillNumber(), alive = Spawner().monster_life_number();
      Ref<CommonMonsterBase> zombie = &Zombie(16);
      ComeOut();
      if (again % 2) zombie->RepelAll(CaptainPlace(), 1, nullptr);  // stunned ones too
      drive::Frames(5);
      zombie->MonsterBeHit(kMortal, killer, 1);
      zombie->MonsterBeHit(kMortal, killer, 1);
      EXPECT_EQ(Battle().GetAllKillNumber(), kills + 1);
      EXPECT_EQ(Spawner().monster_life_number(), alive);
      drive::Seconds(2.9f);
      EXPECT_TRUE(zombie) << hero;
      drive::Seconds(.2f);
      EXPECT_FALSE(zombie) << hero;
    }
  }
}

TEST_F(ZombieLife, BitesAtItsOwnPaceAndNeverAfterItsDeath) {
  RoleController& hero = Captain();
  hero._role_hp = hero._role_max_hp = 100000;
  hero._harm_reduction_pro = 1;
  CommonMonsterBase& zombie = Zombie(6);
  ASSERT_TRUE(drive::Until([&] { return hero._role_hp < 100000; }, 8));
  EXPECT_EQ(hero._role_hp, 100000 - zombie._attack_number);
  drive::Seconds(6);  // one bite in 1.5 s
  EXPECT_NEAR((100000 - hero._role_hp) / zombie._attack_number, 5, 1);

  ClipPlayer& body = *zombie.Get<ClipPlayer>();
  ASSERT_TRUE(drive::Until([&] { return body.IsPlaying("Attack") && body.Progress() < .2f; }, 4));
  const int64_t before = hero._role_hp;
  zombie.MonsterBeHit(kMortal, RoleType::Role_Medic, 0);
  drive::Seconds(1);
  EXPECT_EQ(hero._role_hp, before);
}

TEST_F(ZombieLife, IsHeardWhenItWandersBitesAndDies) {
  World::New("Sounds")->Add<EffectSoundManager>();
  Captain()._role_hp = Captain()._role_max_hp = kMortal;
  std::vector<CommonMonsterBase*> horde;
  for (int i = 0; i < 24; i++) horde.push_back(&Zombie(8 + float(i)));
  SoundRecorder heard;
  drive::Seconds(15);
  const auto any = [&](std::initializer_list<EffectSoundType> sounds) {
    int count = 0;
    for (const Sound* sound : Audio::All())
      for (EffectSoundType type : sounds)
        if (sound->number == static_cast<int>(type)) count += heard.Count(sound->name);
    return count;
  };
  EXPECT_GT(any({EffectSoundType::僵尸_攻击}), 0);
  EXPECT_GT(
      any({EffectSoundType::僵尸_游走1, EffectSoundType::僵尸_游走2, EffectSoundType::僵尸_游走3}),
      0);
  EXPECT_EQ(any({EffectSoundType::僵尸爆浆}), 0);
  for (CommonMonsterBase* zombie : horde) zombie->MonsterBeHit(kMortal, RoleType::Role_Sniper, 1);
  EXPECT_GT(any({EffectSoundType::僵尸爆浆}), 0);
}

TEST_F(ZombieLife, SlowsDoNotAddUpAndStunsEnd) {
  CommonMonsterBase& zombie = Zombie(30);
  ComeOut();
  zombie.DownMonsterSpeed(.3f, 2, nullptr);
  zombie.DownMonsterSpeed(.5f, 2, nullptr);
  EXPECT_FLOAT_EQ(zombie.Pace(), .5f);
  drive::Seconds(2.1f);
  EXPECT_FLOAT_EQ(zombie.Pace(), 1);

  zombie._add_speed = 6;  // it has lived for a minute where they grow faster
  zombie.DownMonsterSpeed(0, 2, nullptr);
  drive::Seconds(.2f);
  const float held = FromCaptain(zombie);
  drive::Seconds(1.5f);
  EXPECT_NEAR(FromCaptain(zombie), held, .01f);
  zombie._add_speed = 0;
  drive::Seconds(.5f);

  const float before = FromCaptain(zombie);
  zombie.EnemyRepel(0);  // it is still being knocked back
  zombie.RepelAll(CaptainPlace(), 3, nullptr);
  EXPECT_NEAR(FromCaptain(zombie), before + 3, .01f);
  drive::Seconds(3.3f);
  EXPECT_NEAR(FromCaptain(zombie), before + 3, .1f);
  drive::Seconds(.3f);
  EXPECT_GT(FromCaptain(zombie), before + 1);
  drive::Seconds(2);
  EXPECT_LT(FromCaptain(zombie), before);
}

TEST_F(ZombieLife, TheStunnedNeitherWalkNorBiteNotEvenWhoHasRaisedHisArms) {
  Captain()._role_hp = Captain()._role_max_hp = kMortal;
  CommonMonsterBase& zombie = Zombie(6);
  ClipPlayer& body = *zombie.Get<ClipPlayer>();
  ASSERT_TRUE(drive::Until([&] { return body.IsPlaying("Attack") && body.Progress() < .2f; }, 9));
  const int64_t life = Captain()._role_hp;
  const vec3 place = zombie.object->Position();
  Stun(*zombie.object, 1);
  Stun(*zombie.object, 3);  // the longer one counts
  Stun(*zombie.object, 1);
  drive::Seconds(2.9f);
  EXPECT_EQ(Captain()._role_hp, life);
  EXPECT_EQ(zombie.object->Position(), place);
  EXPECT_TRUE(drive::Until([&] { return Captain()._role_hp < life; }, 3));
}

TEST_F(ZombieLife, WhoIsLuredForgetsTheSquad) {
  CommonMonsterBase& zombie = Zombie(10);
  ComeOut();
  SceneObject* lure = World::New("Lure");
  lure->SetPosition(CaptainPlace() + vec3(0, 0, 40));
  zombie.SetOnlyOneTarget(lure);
  Captain()._role_hp = 1000;
  drive::Seconds(8);
  EXPECT_LT(glm::distance(zombie.object->Position(), lure->Position()), 4);
  EXPECT_EQ(Captain()._role_hp, 1000);
  World::Destroy(lure);
  drive::Seconds(4);
  EXPECT_LT(FromCaptain(zombie), 30);
}

TEST_F(ZombieLife, AStrollerWhoIsWokenComesCloseEnoughToBite) {
  CommonMonsterBase& zombie = Zombie(12);
  zombie.is_walk_state = true;
  zombie.is_ActivationState = false;
  const int64_t life = Captain()._role_hp;
  drive::Seconds(9);
  EXPECT_GT(FromCaptain(zombie), 8);
  zombie.ActivationMonster();
  EXPECT_TRUE(drive::Until([&] { return Captain()._role_hp < life; }, 8));
}

TEST_F(ZombieLife, AClipThatItsModelLacksIsOverAtOnce) {
  ExpectError("Somersault", 1);
  ClipPlayer& clips = *Zombie(12).Get<ClipPlayer>();
  clips.Play("Somersault");
  clips.Play("Somersault");
  EXPECT_TRUE(clips.IsAtEnd());
  EXPECT_EQ(clips.Progress(), 1);
}

TEST_F(ZombieLife, JumpsInAndHunts) {
  SceneObject* made = World::Instantiate(LoadTemplate("Prefab/Monster/Monster_1001"),
                                         CaptainPlace() + vec3(0, 6, 30));
  auto& zombie = *made->Get<CommonMonsterBase>();
  const vec3 landing = CaptainPlace() + vec3(0, 0, 20);
  zombie.SetTargetAndMove(landing);
  zombie.SetMonsterData(1001);
  zombie.ActivationMonster();
  drive::Seconds(.5f);
  EXPECT_GT(made->Position().y, 4);
  drive::Seconds(.6f);
  EXPECT_LT(glm::distance(made->Position(), landing), 2);
  drive::Seconds(2);
  EXPECT_LT(FromCaptain(zombie), 15);
}

TEST_F(ZombieLife, AHordeSurroundsItsPrey) {
  Captain()._role_hp = Captain()._role_max_hp = kMortal;
  std::vector<CommonMonsterBase*> horde;
  for (int i = 0; i < 30; i++) {
    horde.push_back(&Zombie(14));
    horde.back()->object->SetPosition(CaptainPlace() +
                                      vec3(float(i % 10) - 5, 0, 14 + float(i / 10)));
  }
  drive::Seconds(12);
  int sides[4] = {}, pressed = 0;
  for (const auto* one : horde) {
    const vec3 way = one->object->Position() - CaptainPlace();
    sides[(way.x > 0) * 2 + (way.z > 0)]++;
    for (const auto* other : horde)
      pressed +=
          one < other && glm::distance(one->object->Position(), other->object->Position()) < .6f;
  }
  EXPECT_GE(*std::min_element(sides, sides + 4), 2);
  EXPECT_LE(pressed, 6);
}

TEST_F(ZombieLife, TheTowerIsAPreyOnlyWhereItIsDefended) {
  World::Instantiate(LoadTemplate("Prefab/Tower/DefenseTower"), CaptainPlace() + vec3(0, 0, 30));
  auto& rules = *DefenseTowerManager::_instance;
  rules.currAttackDis = 0;  // it does not strike back
  EXPECT_EQ(DefenseStaticHelper::GetExtScope(1), 0);
  Player()._play_mode = PlayType::DEFENSE;
  EXPECT_EQ(DefenseStaticHelper::GetExtScope(1), 72);
  EXPECT_EQ(DefenseStaticHelper::GetExtScope(3), 6);

  struct Hit {
    int64_t hp;
    double lost;
  };
  for (const Hit& hit : {Hit{1000, 399}, Hit{300, 300}, Hit{-1, 99}}) {
    rules.currHp = rules.currHpMax = 5000;
    rules.HitPlayer(hit.hp, false);
    EXPECT_EQ(rules.currHp, 5000 - hit.lost) << hit.hp;
  }
  rules.currHp = rules.currHpMax = 5000;
  Zombie(20);
  drive::Seconds(7);
  EXPECT_LT(rules.currHp, 5000);
  rules.isDeath = true;
  rules.currHp = 1;
  rules.HitPlayer(10, false);
  EXPECT_EQ(rules.currHp, 1);
}
