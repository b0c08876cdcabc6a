// Whoever fights beside zombies and heroes fits his battle, in every battle there is. The figures
// are those of enemies that stand there, beside its plain zombie.
#include <fmt/format.h>

#include <limits>
#include <set>

#include "engine/ui/Button.h"
#include "game/battle/Mode.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/battle/tower/UIGoInitStrengthTower.h"
#include "game/bosses/numbered/SkillBase.h"
#include "game/foundation/tables/ReadChapterData.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/foundation/tables/ReadSurviveStageData.h"
#include "game/heroes/Soldier.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/monsters/EliteMonsterSub.h"
#include "game/monsters/SkillAnimator.h"
#include "game/monsters/SkillPiece.h"
#include "game/profile/RolesDataManage.h"
#include "tests/support/Battle.h"

namespace {

using DataStruct::PlayType;
using DataStruct::RoleType;

// Times the plain zombie's life, or his bite.
struct Share {
  const char* what;
  double least, most;
};
constexpr Share kLifeOfTheCalled{"life of", .2, 4}, kBiteOfTheCalled{"bite of", .2, 4},
    kEliteLife{"life of", 5, 60}, kEliteBlow{"blow of", .5, 16}, kBossLife{"life of", 30, 150},
    kBossBlow{"plain blow of", 2, 4}, kBossSkill{"skill of", .3, 25},
    kTowerStrike{"strike of", .5, 5}, kTowerLife{"bites that it takes to fell", 500, 5000};

// The heroes with the shortest lives.
const std::vector<RoleType> kFrail{RoleType::Role_Doc, RoleType::Role_Magicboy,
                                   RoleType::Role_Signalman, RoleType::Role_Medic,
                                   RoleType::Role_Sniper};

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
    Clear();
  }
  static MonsterManage& Spawner() { return *MonsterManage::_instance; }
  static SceneObject& Come(int row) {
    const auto& enemy = ReadMonsterTable::_Instance->GetDataByID(row);
    return *Spawner().Send(LoadTemplate(enemy.Template()), Spawner()._monster_create_point[0], row);
  }
  static void Clear() {
    RemoveEnemies();
    drive::Frames(1);
  }

  void Expect(const Share& share, const SceneObject& who, double strength, double zombies) {
    const double times = strength / zombies;
    EXPECT_TRUE(times >= share.least && times <= share.most)
        << where_ << ": " << share.what << " " << who.name << " is " << times
        << " times a zombie's";
    asked_++;
  }

  // What each skill of a boss hits with.
  static std::vector<int64_t> SkillsOf(const SceneObject& boss) {
    std::vector<int64_t> blows;
    if (const auto numbered = boss.Get<BossMonster>()) {
      numbered->UpdateHp(-numbered->TotleHp / 20 * 19);  // it learns them all
      for (const SkillBase* skill : numbered->skills) blows.push_back(skill->skillData.Attack);
    } else {
      for (const SkillPiece* skill : boss.Get<SkilledMonster>()->m_Skills)
        blows.push_back(skill->data.Attack);
    }
    return blows;
  }

  // The elites and bosses of a battle, all of their skills, and whomever they call.
  void Ask(const std::string& where, const std::set<int>& leaders, int plain = kPlain) {
    where_ = where;
    const auto& zombie = *Come(plain).Get<CommonMonsterBase>();
    const auto life = static_cast<double>(zombie._max_hp),
               bite = static_cast<double>(zombie._attack_number);
    std::vector<Ref<SceneObject>> here;
    for (const int row : leaders)
      if (row) here.emplace_back(&Come(row));
    drive::Frames(2);
    for (const Ref<SceneObject>& one : here) {
      MonsterBase& leader = *one->Get<MonsterBase>();
      const bool isBoss = leader.baseAttribute.Type == DataStruct::MonsterType::Boss;
      Expect(isBoss ? kBossLife : kEliteLife, *one, leader.TotleHp, life);
      Expect(isBoss ? kBossBlow : kEliteBlow, *one, leader.AttackNumber, bite);
      if (isBoss)
        for (const int64_t blow : SkillsOf(*one))
          Expect(kBossSkill, *one, static_cast<double>(blow), bite);
      if (const auto skilled = one->Get<SkilledMonster>()) {
        skilled->m_FollowTarget = SoldierMgr::_instance->_captain->object;
        for (SkillPiece* skill : skilled->m_Skills) {
          skilled->m_AnimatorController->m_SkillAction = nullptr;
          skill->PlaySkill();
          skilled->m_AnimatorController->PlaySkillAction();
        }
      }
    }
    for (const EliteMonsterSub* called : World::All<EliteMonsterSub>()) {
      Expect(kLifeOfTheCalled, *called->object, called->TotleHp, life);
      Expect(kBiteOfTheCalled, *called->object, called->baseAttribute.Attack, bite);
      called_++;
    }
    Clear();
  }

  // The least of what such heroes live from.
  static double WeakestLife() {
    int64_t least = std::numeric_limits<int64_t>::max();
    for (const RoleType hero : kFrail)
      least = std::min(least, RolesDataManage::_instance->GetRoleAddEqData(hero).HP);
    return static_cast<double>(least);
  }

  std::string where_;
  int asked_ = 0, called_ = 0;
};

template <class Row>
std::set<int> LeadersOf(const Row& row) {
  std::set<int> leaders;
  for (const auto* kinds : {&row._elite_list, &row._boss_list})
    for (const auto& kind : *kinds) leaders.insert(kind._monster_id);
  return leaders;
}

}  // namespace

TEST_F(Strengths, FitEveryStreet) {
  Enter({.stage = 1010});
  for (const auto& [chapter, row] : ReadChapterData::_instance->ChapterDataList)
    for (const int stage : row._stage_list) {
      const auto& street = ReadStageStaticData::_instance->GetDataByID(stage);
      if (!IsStreet(street.Play_Type)) continue;
      Player().now_chapter_ID = chapter;
      Player()._play_stage_id = stage;
      std::set<int> leaders;
      for (const auto* waves : {&street._elite_list, &street._boss_list})
        for (const List<int>& wave : *waves) leaders.insert(wave.begin(), wave.end());
      Ask(fmt::format("street {}", stage), leaders);
    }
  EXPECT_GT(asked_, 1000);
  EXPECT_GT(called_, 100);
}

TEST_F(Strengths, FitSurvival) {
  Enter({.stage = 10001});
  for (const auto& row : ReadSurviveStageData::_instance->StageDataList) {
    Stage()._now_play_type = static_cast<PlayType>(100 + row.Chapter);
    for (const int level : {row._min_level, row._max_level}) {
      Spawner()._play_level = level;
      Ask(fmt::format("survival {}, level {}", row.Chapter, level), LeadersOf(row),
          row._monster_list[0]._monster_id);
    }
  }
  EXPECT_GT(called_, 100);
}

TEST_F(Strengths, FitTheEpicChallenge) {
  Enter({.stage = 1107, .mode = PlayType::CAVERN});
  for (int difficulty = 1; difficulty <= kEpicDifficulties; difficulty++)
    for (int level = 1; level <= kEpicLevels; level++) {
      Epic()._save_data._difficulty = difficulty;
      Epic()._save_data._level = level;
      Ask(fmt::format("difficulty {}, level {}", difficulty, level),
          LeadersOf(Epic().GetNowCavernData()));
    }
  EXPECT_GT(called_, 100);
}

// Also after its last difficulty. In records of old the difficulty went on counting there.
TEST_F(Strengths, FitTheEpicChallengeWithoutEnd) {
  Enter({.stage = 1107, .mode = PlayType::CAVERN});
  const auto lifeNow = [] { return Come(kPlain).Get<CommonMonsterBase>()->_max_hp; };
  CavernSave& record = Epic()._save_data;
  record._difficulty = kEpicDifficulties;
  const int64_t before = lifeNow();
  record._is_open_endless = true;
  for (const auto& [difficulty, level] :
       {std::pair{60, 0}, {60, 59}, {60, 120}, {75, 0}, {100, 30}, {130, 60}}) {
    record._difficulty = difficulty;
    Epic()._endless_level = level;
    EXPECT_GE(lifeNow(), before) << difficulty;
    Ask(fmt::format("difficulty {}, endless level {}", difficulty, level),
        LeadersOf(ReadCavernStageData::_instance->GetDataByLevel(2020, 666)));
  }
}

// Bosses of escapes come back ten times as strong: run. But who is unhurt outlives a plain blow.
TEST_F(Strengths, LetAnUnhurtHeroOutliveBossesThatCameBack) {
  Enter({.stage = 1010});
  Stage()._now_play_type = PlayType::ESCAPE;
  int bosses = 0;
  for (const auto& [stage, street] : ReadStageStaticData::_instance->StageDataList) {
    if (street.Play_Type != PlayType::ESCAPE || street._boss_list[0][0] == 0) continue;
    Player().now_chapter_ID = 1000 + street.Task_Level;
    Player()._play_stage_id = stage;
    trial::BringTo(stage, kFrail, .8f);  // a little weaker than it asks for
    MonsterBase& boss = *Come(street._boss_list[0][0]).Get<MonsterBase>();
    drive::Frames(2);
    const int64_t before = boss.AttackNumber;
    boss.UpdateHp(-boss.TotleHp);
    ASSERT_TRUE(drive::Until([&] { return boss.AttackNumber > before; }, 4));
    EXPECT_LT(static_cast<double>(boss.AttackNumber) / WeakestLife(), 1) << stage;
    bosses++;
    Clear();
  }
  EXPECT_GT(bosses, 10);
}

// Also in late survival, when all levels are bought and the dead grow on.
TEST_F(Strengths, LetAnUnhurtHeroOutliveSkillsInSurvival) {
  Enter({.stage = 10001});
  std::vector<RolesDataSave*> heroes;
  for (const RoleType hero : kFrail) heroes.push_back(Heroes().GetRoleDataByType(hero));
  trial::Bring(heroes, 1);
  for (const auto& row : ReadSurviveStageData::_instance->StageDataList) {
    Stage()._now_play_type = static_cast<PlayType>(100 + row.Chapter);
    Spawner()._play_level = row._max_level;
    for (const auto& kind : row._boss_list) {
      SceneObject& boss = Come(kind._monster_id);
      drive::Frames(2);
      for (const int64_t blow : SkillsOf(boss))
        EXPECT_LT(static_cast<double>(blow) / WeakestLife(), 1)
            << boss.name << " in chapter " << row.Chapter;
    }
    Clear();
  }
}

// Its enemies, and the tower itself wherever a run may go on.
TEST_F(Strengths, FitTheTower) {
  Enter({.mode = PlayType::DEFENSE});
  const auto& row = ReadCavernStageData::_instance->GetDataByLevelId(TowerRules().InitDifficulty);
  const int plain = row._monster_list[0]._monster_id;
  for (int layer = 1; layer <= 200; layer++) {
    DefenseStaticHelper::currLayer = layer;
    Ask(fmt::format("layer {}", layer), LeadersOf(row), plain);
    if (layer > 1 && layer % TowerRules().LayersSave != 0) continue;
    World::Destroy(DefenseTowerManager::_instance->object);
    DefenseTowerManager& tower =
        *World::Instantiate(LoadTemplate("Prefab/Tower/DefenseTower"))->Get<DefenseTowerManager>();
    tower.SetInitStrength();
    const auto& zombie = *Come(plain).Get<CommonMonsterBase>();
    const double once = 2 * tower.currAttackValue;
    Expect(kTowerStrike, *tower.object, once, static_cast<double>(zombie._max_hp));
    Expect(kTowerLife, *tower.object, tower.currHp, static_cast<double>(zombie._attack_number));
    UIGoInitStrengthTower::_instance->buttonUniverse->Click();  // where the picks are open
    Clear();
  }
}
