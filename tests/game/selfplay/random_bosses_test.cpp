// Somebody without a plan meets every boss. In the middle of its skills the squad falls and comes
// back, the boss is stunned or falls itself, or the player leaves: nothing of it reaches the next
// scene. An error names the seed that repeats it.
//   BOSSFIGHTS=500 SEED=1 build-sanitize/tests --gtest_filter='RandomBosses.*'
// GTEST_TOTAL_SHARDS=8 GTEST_SHARD_INDEX=0 (to 7) before it shares them among eight processes.
#include <fmt/format.h>

#include <map>

#include "engine/animation/Animator.h"
#include "engine/platform/Log.h"
#include "engine/render/PostProcess.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/MonsterBase.h"
#include "tests/support/RandomPlayer.h"
#include "tests/support/Sounds.h"

namespace {

using enum DataStruct::RoleType;

constexpr int64_t kMuch = 1'000'000'000'000;
constexpr int kLongestDuel = 600 * 55;  // frames
constexpr int kNoRoom = 60 * 55;        // frames: in a corner a boss may only strike
constexpr float kStun = 2;              // pushes it so far

struct Meeting {
  int stage, boss;  // a row of the enemies' table
};

class RandomBosses : public BattleTest, public testing::WithParamInterface<int> {
 protected:
  // By key: where a street has it.
  static std::map<int, std::vector<Meeting>> Meetings() {
    std::map<int, std::vector<Meeting>> meetings;
    for (const auto& [id, stage] : ReadStageStaticData::_instance->StageDataList)
      for (const List<int>& rows : stage._boss_list)
        for (const int row : rows)
          if (const auto* boss = ReadMonsterTable::_Instance->AllMonsterDataDic.Find(row);
              boss && boss->Type == DataStruct::MonsterType::Boss &&
              stage.Play_Type == DataStruct::PlayType::NORMAL)
            meetings[boss->Key].push_back({id, row});
    return meetings;
  }

  static bool IsInSkill(const MonsterBase& boss) {
    const std::string clip = boss.boss_Animator->State();
    return !boss._is_death && (clip.find("kill") != clip.npos || clip == "Sprint");
  }

  static void SquadFalls() {
    for (RoleController* hero : SoldierMgr::Squad()) {
      hero->_role_hp = 0;
      hero->HitPlayer(2 * kMuch);
    }
  }

  static void Leave() {
    Display().OpenStopPlane();
    if (!Display().stop_plane->IsOn()) return;  // a result is about to open
    if (OneIn(2)) drive::Frames(Chance::Int(1, 60));
    Display().BackHome();
  }

  static void SomethingHappensTo(MonsterBase& boss) {
    switch (Chance::Int(0, 5)) {
      case 0:
        return boss.UpdateHp(-boss.TotleHp);
      case 1:
        return boss.Repel(boss.object->Position() + kForward, kStun, nullptr);
      case 2:
        return Leave();
      default:
        return SquadFalls();
    }
  }

  // Until its scene is gone. Until something happens nobody falls for good.
  static void Fight(const Ref<MonsterBase>& boss) {
    const Ref<StageDataManage> battle = StageDataManage::_instance;
    int calm = Chance::Int(100, 1500);  // frames
    for (int frame = 0; battle; frame++) {
      ASSERT_LT(frame, kLongestDuel) << "it never ends in " << World::SceneName();
      RandomPlayer::Play({.givesUp = OneIn(20)});
      if (!battle || battle->_is_game_over) continue;
      if (frame < calm)
        for (RoleController* hero : SoldierMgr::Squad()) hero->_role_hp = hero->_role_max_hp;
      if (boss && !boss->_is_death && boss->CurrentHp > boss->TotleHp / 3)
        boss->UpdateHp(boss->TotleHp / 3 - boss->CurrentHp);  // it knows all its skills then
      if (frame < calm || !RandomPlayer::IsFighting()) continue;
      if (!boss || boss->_is_death)
        Leave();
      else if (IsInSkill(*boss) || frame > calm + kNoRoom)
        SomethingHappensTo(*boss);
      else
        continue;
      calm = frame + Chance::Int(1, 400);
    }
  }

  static void ExpectNothingLeft(float speed) {
    EXPECT_EQ(Time::scale, speed);
    EXPECT_EQ(LoopsHeard(false), std::vector<std::string>()) << World::SceneName();
    if (const auto* picture = World::First<PostProcess>(); picture && picture->profile)
      EXPECT_FALSE(picture->profile->vignette->smoothness.overrides) << "a mask";
  }

  // The squad obeys and sees, once he has tapped away what was said.
  static void ExpectFreshSquad() {
    EXPECT_FALSE(SoldierMgr::_is_revive);
    for (const RoleController* hero : SoldierMgr::Squad()) EXPECT_FALSE(hero->_is_no_attack);
    const Ref<SceneObject> captain = SoldierMgr::_instance->_captain->object;
    const vec3 start = captain->Position();
    const auto hasLeft = [&] {
      RandomPlayer::Play({.givesUp = false});
      return !captain || glm::distance(captain->Position(), start) > 5;
    };
    EXPECT_TRUE(drive::Until(hasLeft, 30)) << "the captain does not walk";
  }

  void Meet(const Meeting& meeting) {
    const float speed = 1 + .5f * static_cast<float>(Chance::Int(0, 5));
    Player()._save_data.GlobleTimeScale = speed;
    Player()._save_data._select_role_list =
        List(std::vector{OneIn(2) ? Role_MachineGun : Role_Shotgun, Role_Doc});
    Enter(meeting.stage,
          UIDatamManager::GetScenesName(
              ReadStageStaticData::_instance->GetDataByID(meeting.stage).Play_Scene));
    ExpectNothingLeft(speed);
    drive::Frames(30);  // they have their numbers
    for (RoleController* hero : SoldierMgr::Squad()) hero->_role_hp = hero->_role_max_hp = kMuch;
    ExpectFreshSquad();
    const SceneObject* boss = MonsterManage::_instance->CreateMonsterByID(meeting.boss);
    ASSERT_TRUE(boss);
    Fight(boss->Get<MonsterBase>());
    drive::Stick(0, 0);
    drive::Frames(60);
    EXPECT_EQ(World::SceneName(), "MainUIScene");
    ExpectNothingLeft(1);
  }
};

TEST_P(RandomBosses, LeaveNothingBehind) {
  SceneObject* sounds = World::New("Sounds");
  sounds->Add<EffectSoundManager>();
  sounds->Keep();
  Chance::Seed(GetParam());
  for (const auto type : {Role_Shotgun, Role_Doc}) Heroes().UnlockRoleByType(type);
  for (const auto& [key, meetings] : Meetings()) {
    SCOPED_TRACE(fmt::format("SEED={}, boss {}", GetParam(), key));
    LogRecorder log;
    Meet(Chance::Pick(meetings));
    for (const LogLine& line : log.Lines())
      if (line.level == LogLevel::Error) ADD_FAILURE() << line.source << ": " << line.text;
    if (HasFailure()) return;
  }
}

constexpr int kBosses = 17;

INSTANTIATE_TEST_SUITE_P(
    , RandomBosses,
    testing::Range(Setting("SEED", 1),
                   Setting("SEED", 1) + (Setting("BOSSFIGHTS", kBosses) + kBosses - 1) / kBosses),
    testing::PrintToStringParamName());

}  // namespace
