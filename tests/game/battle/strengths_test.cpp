// Whoever fights beside zombies and heroes is about as strong as they are, in every battle there
// is. The figures are those of enemies that stand there.
#include <fmt/format.h>

#include <set>

#include "game/battle/Mode.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/tables/ReadChapterData.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/foundation/tables/ReadSurviveStageData.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/monsters/EliteMonsterSub.h"
#include "game/monsters/SkillAnimator.h"
#include "game/monsters/SkillPiece.h"
#include "tests/support/Battle.h"

namespace {

using DataStruct::PlayType;

class Strengths : public BattleTest {
 protected:
  static constexpr int kPlain = 1001;

  void Enter(const trial::Battle& battle) {
    trial::Enter(battle);
    ASSERT_TRUE(drive::Until(HasBattleBegun, 5));
    Spawner().StopAllRoutines();
    drive::Seconds(2);  // the squad stands
    trial::ProtectSquad();
    trial::HoldFire();
    RemoveEnemies();
    drive::Frames(1);
  }
  static MonsterManage& Spawner() { return *MonsterManage::_instance; }
  static SceneObject* Come(int row) {
    return Spawner().Send(LoadTemplate(ReadMonsterTable::_Instance->GetDataByID(row).Template()),
                          Spawner()._monster_create_point[0], row);
  }

  // Lets these elites and bosses call whom they can, and looks at him beside the plain zombie.
  void ExpectTheCalledToFit(const std::string& where, const std::set<int>& callers, int plain) {
    const auto& zombie = *Come(plain)->Get<CommonMonsterBase>();
    const auto fits = [](int64_t one, int64_t usual) {
      const double times = static_cast<double>(one) / static_cast<double>(usual);
      return times >= .2 && times <= 4;
    };
    for (const int row : callers) {
      const auto caller = Come(row)->Get<SkilledMonster>();
      if (!caller) continue;
      caller->m_FollowTarget = SoldierMgr::_instance->_captain->object;
      for (SkillPiece* skill : caller->m_Skills) {
        caller->m_AnimatorController->m_SkillAction = nullptr;
        skill->PlaySkill();
        caller->m_AnimatorController->PlaySkillAction();
      }
    }
    for (const EliteMonsterSub* called : World::All<EliteMonsterSub>()) {
      calls_++;
      const int64_t life = called->TotleHp, bite = called->baseAttribute.Attack;
      EXPECT_TRUE(fits(life, zombie._max_hp) && fits(bite, zombie._attack_number))
          << where << ": " << called->object->name << " has life " << life << " and bites for "
          << bite << ", a zombie " << zombie._max_hp << " and " << zombie._attack_number;
    }
    RemoveEnemies();
    drive::Frames(1);
  }
  int calls_ = 0;
};

template <class Rows>
void AddIds(const Rows& rows, std::set<int>& ids) {
  for (const auto& row : rows) ids.insert(row._monster_id);
}

}  // namespace

TEST_F(Strengths, WhoIsCalledOnAStreet) {
  Enter({.stage = 1010});
  for (const auto& [chapter, row] : ReadChapterData::_instance->ChapterDataList)
    for (const int stage : row._stage_list) {
      const auto& street = ReadStageStaticData::_instance->GetDataByID(stage);
      if (!IsStreet(street.Play_Type)) continue;
      Player().now_chapter_ID = chapter;
      Player()._play_stage_id = stage;
      std::set<int> callers;
      for (const auto* waves : {&street._elite_list, &street._boss_list})
        for (const List<int>& wave : *waves) callers.insert(wave.begin(), wave.end());
      callers.erase(0);
      ExpectTheCalledToFit(fmt::format("street {}", stage), callers, kPlain);
    }
  EXPECT_GT(calls_, 100);
}

TEST_F(Strengths, WhoIsCalledInSurvival) {
  Enter({.stage = 10001});
  for (const auto& row : ReadSurviveStageData::_instance->StageDataList) {
    Stage()._now_play_type = static_cast<PlayType>(100 + row.Chapter);
    std::set<int> callers;
    AddIds(row._elite_list, callers);
    AddIds(row._boss_list, callers);
    for (const int level : {row._min_level, row._max_level}) {
      Spawner()._play_level = level;
      ExpectTheCalledToFit(fmt::format("survival {}, level {}", row.Chapter, level), callers,
                           row._monster_list[0]._monster_id);
    }
  }
  EXPECT_GT(calls_, 100);
}

TEST_F(Strengths, WhoIsCalledInTheEpicChallenge) {
  Enter({.stage = 1107, .mode = PlayType::CAVERN});
  for (int difficulty = 1; difficulty <= kEpicDifficulties; difficulty++)
    for (const int level : {1, kEpicLevels}) {
      Epic()._save_data._difficulty = difficulty;
      Epic()._save_data._level = level;
      const auto& row = Epic().GetNowCavernData();
      std::set<int> callers;
      AddIds(row._elite_list, callers);
      AddIds(row._boss_list, callers);
      ExpectTheCalledToFit(fmt::format("difficulty {}, level {}", difficulty, level), callers,
                           kPlain);
    }
  EXPECT_GT(calls_, 100);
}
