// What the two kinds of bosses and elites have in common: a plain blow, and what happens when they
// are stunned, or dead for a while.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/Figure.h"
#include "engine/render/Marks.h"
#include "engine/time/Timers.h"
#include "game/battle/StageDataManage.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/SquadRevive.h"
#include "game/heroes/kinds/EngineerWeapon.h"
#include "game/monsters/MonsterBase.h"
#include "tests/support/Street.h"

namespace {

struct Interrupted {
  std::string who;
  int row;
  bool breaksOff = true;  // its blow, when it is stunned
};

class LargeEnemies : public Street {
 protected:
  static MonsterBase& Send(const Interrupted& one, float away) {
    Captain()._role_hp = Captain()._role_max_hp = 1'000'000'000'000;
    SceneObject* made = Spawner().Send(LoadTemplate("Prefab/Monster/" + one.who),
                                       CaptainPlace() + vec3(0, 0, away), one.row);
    return *made->Get<MonsterBase>();
  }
  static std::set<int> AllBosses() {
    std::set<int> keys;
    for (const auto& [id, row] : ReadMonsterTable::_Instance->AllMonsterDataDic)
      if (row.Type == DataStruct::MonsterType::Boss) keys.insert(row.Key);
    return keys;
  }
  static int RowOfBoss(int key) {
    for (const auto& [id, row] : ReadMonsterTable::_Instance->AllMonsterDataDic)
      if (row.Key == key && row.Type == DataStruct::MonsterType::Boss) return id;
    return 0;
  }
  static bool IsGroundRed() {
    return std::ranges::any_of(World::All<Zone>(), [](Zone* zone) { return zone->object->IsOn(); });
  }
};

}  // namespace

TEST_F(LargeEnemies, EveryBossStrikesWhenItHasNoSkill) {
  for (const int key : AllBosses()) {
    const int row = RowOfBoss(key);
    ReadMonsterTable::_Instance->AllMonsterDataDic.At(row).AllowLoadSkillID = {};
    const Interrupted one{"Boss/Boss_" + std::to_string(key), row};
    const MonsterBase& boss = Send(one, 7);
    const int64_t life = Captain()._role_hp;
    EXPECT_TRUE(drive::Until([&] { return Captain()._role_hp < life; }, 8)) << "boss " << key;
    World::Destroy(boss.object);
    drive::Seconds(1);
  }
}

// As he comes out of the ground, dives, melts, leaps and strikes.
TEST_F(LargeEnemies, EveryMineThatABossSetsOffHurtsHim) {
  constexpr float kFight = 40, kLaidEvery = .2f;  // seconds
  for (const int key : AllBosses()) {
    MonsterBase& boss = Send({"Boss/Boss_" + std::to_string(key), RowOfBoss(key)}, 12);
    const DataStruct::RolesStruct engineer{.Attack = boss.TotleHp / 12, .Boom = 4};  // he may heal
    Ref<EngineerWeapon> mine;
    float since = 0;
    int64_t life = 0;
    int burst = 0, lost = 0;
    drive::Until(
        [&] {
          if (mine && mine->_is_boom) {
            burst++;
            lost += boss.CurrentHp >= life;
            mine = nullptr;
          }
          life = boss.CurrentHp = boss.TotleHp / 6;  // it knows all its skills then
          for (SceneObject* called : LiveEnemiesWithin(CaptainPlace(), 1000))
            if (called != boss.object) World::Destroy(called);
          if (!IsDue(since, kLaidEvery)) return false;
          if (mine) World::Destroy(mine->object);
          mine =
              World::Instantiate(LoadTemplate("Prefab/Role/Bullet/Mine"), boss.object->Position())
                  ->Get<EngineerWeapon>();
          mine->SetWeaponData(engineer);
          mine->_is_activation = true;
          return false;
        },
        kFight);
    EXPECT_GT(burst, 99) << "boss " << key;
    EXPECT_EQ(lost, 0) << "boss " << key;
    World::Destroy(boss.object);
    drive::Seconds(1);
  }
}

TEST_F(LargeEnemies, TheStunnedStandStillAndTheirBlowIsOff) {
  for (const Interrupted& one : {Interrupted{"Boss/Boss_1", RowOfBoss(1)},
                                 {"Boss/Boss_305", RowOfBoss(305), false},
                                 {"Elite/Elite_1", 13001}}) {
    MonsterBase& enemy = Send(one, 40);
    const vec3 born = enemy.object->Position();
    ASSERT_TRUE(drive::Until([&] { return glm::distance(enemy.object->Position(), born) > 3; }, 8))
        << one.who;
    enemy.Repel(CaptainPlace(), 1, nullptr);
    drive::Seconds(1);
    EXPECT_EQ(enemy.boss_Animator->State(), "Idle") << one.who;
    const vec3 place = enemy.object->Position();
    drive::Seconds(2);
    EXPECT_NEAR(glm::distance(enemy.object->Position(), place), 0, .01f) << one.who;

    ASSERT_TRUE(drive::Until(IsGroundRed, 20)) << one.who;
    enemy.Repel(CaptainPlace(), 1, nullptr);
    drive::Frames(3);
    EXPECT_EQ(IsGroundRed(), !one.breaksOff) << one.who;
    World::Destroy(enemy.object);
    drive::Seconds(3);
  }
}

TEST_F(LargeEnemies, InEscapesNothingHitsADeadBossUntilItIsBack) {
  Battle()._now_play_type = DataStruct::PlayType::ESCAPE;
  for (const Interrupted& one :
       {Interrupted{"Boss/Boss_1", RowOfBoss(1)}, {"Boss/Boss_305", RowOfBoss(305)}}) {
    MonsterBase& boss = Send(one, 30);
    drive::Seconds(4);
    boss.Repel(CaptainPlace(), 1, nullptr);  // it has slept it off by then
    drive::Seconds(1);
    boss.UpdateHp(-boss.TotleHp);
    EXPECT_FALSE(boss.Get<Collider>()->IsEnabled()) << one.who;
    drive::Seconds(2.2f);
    EXPECT_TRUE(boss.Get<Collider>()->IsEnabled()) << one.who;
    EXPECT_EQ(boss.boss_Animator->State(), "Run") << one.who;
    const vec3 place = boss.object->Position();
    EXPECT_TRUE(drive::Until([&] { return glm::distance(boss.object->Position(), place) > 2; }, 5))
        << one.who;
    World::Destroy(boss.object);
    drive::Frames(1);
  }
}

// Nobody else falls like it, and it only trembles and swells by the time it goes off.
TEST_F(LargeEnemies, EveryBossHasAFallOfItsOwnThatIsOverWhenItBursts) {
  constexpr float kStill = .02f, kRests = .05f, kLow = .8f;  // units, seconds, of its height
  constexpr float kComesBack = 2;                            // seconds, in escapes
  std::set<std::string> falls;
  for (const int key : AllBosses()) {
    SCOPED_TRACE("boss " + std::to_string(key));
    MonsterBase& boss = Send({"Boss/Boss_" + std::to_string(key), RowOfBoss(key)}, 40);
    drive::Seconds(4);
    const Figure& body = *boss.object->Below<Figure>();
    const auto headPlace = [&] {
      return body.object->ToLocal(vec3(body.PointPlace("aim") * vec4(0, 1, 0, 1)));
    };
    const float height = headPlace().y, size = body.object->WorldScale().x;
    boss.UpdateHp(-2 * boss.TotleHp);
    const double died = Time::now;
    double moved = died;
    const auto footPlace = [&] { return body.object->ToLocal(body.PointAt("foot")); };
    vec3 head = headPlace(), foot = footPlace();
    bool swells = false;
    ASSERT_TRUE(drive::Until(
        [&] {
          const vec3 headNow = headPlace(), footNow = footPlace();
          swells |= body.object->WorldScale().x > 1.1f * size;
          if (glm::distance(head, headNow) + glm::distance(foot, footNow) > kStill)
            moved = Time::now;
          head = headNow;
          foot = footNow;
          return World::Find("BossBursts(Clone)") != nullptr;
        },
        kComesBack));
    EXPECT_TRUE(swells);
    EXPECT_GT(moved, died + .3);
    EXPECT_GT(Time::now - moved, kRests);
    EXPECT_LT(head.y, height * kLow);
    std::vector<Animator::BodyClip> clips;
    boss.boss_Animator->BodyClips(clips);
    ASSERT_FALSE(clips.empty());
    EXPECT_TRUE(falls.emplace(clips.front().name).second) << clips.front().name;
    World::Destroy(boss.object);
    World::Destroy(World::Find("BossBursts(Clone)"));
    drive::Frames(1);
  }
}

// Nobody takes a body for a living one, nor one that still falls for a body.
TEST_F(LargeEnemies, WhoeverHasFallenIsGreyAndFlat) {
  for (const Interrupted& one : {Interrupted{"Boss/Boss_1", RowOfBoss(1)},
                                 {"Boss/Boss_305", RowOfBoss(305)},
                                 {"Elite/Elite_1", 13001},
                                 {"Elite/Elite_2", 13002}}) {
    SCOPED_TRACE(one.who);
    MonsterBase& enemy = Send(one, 40);
    drive::Seconds(4);
    const Figure& body = *enemy.object->Below<Figure>();
    const float size = body.object->WorldScale().y;
    enemy.UpdateHp(-2 * enemy.TotleHp);
    drive::Seconds(.6f);
    EXPECT_EQ(LookOf(body).bare, 0);
    drive::Seconds(1.9f);
    EXPECT_EQ(LookOf(body).bare, 1);
    EXPECT_LT(body.object->WorldScale().y, size / 2);
    World::Destroy(enemy.object);
    drive::Frames(1);
  }
}

TEST_F(LargeEnemies, WhoStillFallsWhenTheResultOpensDoesNotBangIntoItsTune) {
  World::New("Sounds")->Add<EffectSoundManager>();
  for (const bool isOver : {false, true}) {
    MonsterBase& boss = Send({"Boss/Boss_1", RowOfBoss(1)}, 40);
    drive::Seconds(4);
    const SoundRecorder heard;
    boss.UpdateHp(-2 * boss.TotleHp);
    StageDataManage::_instance->_is_game_over = isOver;
    drive::Seconds(4);
    EXPECT_EQ(heard.Count("boss_bursts"), isOver ? 0 : 1);
  }
}

// Some elites fall on their face, and so does the bull.
TEST_F(LargeEnemies, FallBesideTheSquadNotIntoIt) {
  for (int falls = 0; falls < 6; falls++) {
    MonsterBase& enemy = Send(
        falls ? Interrupted{"Elite/Elite_1", 13001} : Interrupted{"Boss/Boss_305", RowOfBoss(305)},
        7);
    const auto away = [&](vec3 part) { return glm::distance(part, CaptainPlace()); };
    ASSERT_TRUE(drive::Until([&] { return away(enemy.object->Position()) < 4; }, 10));
    enemy.UpdateHp(-2 * enemy.TotleHp);
    drive::Seconds(2);
    vec3 chest = enemy.object->Below<Figure>()->PointAt("aim");
    chest.y = 0;
    EXPECT_GT(away(chest), 2.5f) << enemy.boss_Animator->State();
    World::Destroy(enemy.object);
    drive::Frames(1);
  }
}

TEST_F(LargeEnemies, InEscapesACopyStaysDown) {
  Battle()._now_play_type = DataStruct::PlayType::ESCAPE;
  MonsterBase& copy = Send({"Boss/Boss_307", RowOfBoss(307)}, 30);
  copy._is_reward = false;
  drive::Seconds(4);
  copy.UpdateHp(-copy.TotleHp);
  drive::Seconds(2.5f);
  EXPECT_TRUE(copy._is_death);
}

TEST_F(LargeEnemies, InTheEpicChallengeTheBossTuneEndsWithHimNotWithHisCopy) {
  World::New("Sounds")->Add<EffectSoundManager>();
  Battle()._now_play_type = DataStruct::PlayType::CAVERN;
  for (const bool isCopy : {true, false}) {
    MonsterBase& boss = Send({"Boss/Boss_307", RowOfBoss(307)}, 30);
    boss._is_reward = !isCopy;
    drive::Seconds(4);
    EffectSoundManager::PlayLoopMusic(EffectSoundType::关卡boss, true);
    boss.UpdateHp(-2 * boss.TotleHp);
    EXPECT_EQ(std::ranges::any_of(World::All<AudioSource>(),
                                  [](const AudioSource* source) {
                                    return source->IsPlaying() && source->clip->name == "关卡boss";
                                  }),
              isCopy);
  }
}

// Until the frozen hero brings the squad back, or behind the card that tells of the defeat.
TEST_F(LargeEnemies, NobodyRunsOnTheSpotWhenAllHeroesAreDead) {
  MonsterBase& boss = Send({"Boss/Boss_1", RowOfBoss(1)}, 13);
  ASSERT_TRUE(drive::Until([&] { return boss.boss_Animator->State() == "Run"; }, 5));
  SoldierMgr::_instance->_revive->_is_can_revive = true;
  Captain().HitPlayer(2 * Captain()._role_hp, false);
  ASSERT_FALSE(SoldierMgr::_instance->_captain);
  drive::Seconds(2.8f);
  EXPECT_EQ(boss.boss_Animator->State(), "Idle");
}
