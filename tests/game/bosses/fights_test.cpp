// Every boss in the first stage that has it, against a squad that lasts, at both speeds of the
// game: it uses all its skills, each hurts somebody, it never stands there in the middle of one,
// and the fight ends. A new boss is a line of kBosses.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "engine/animation/Animator.h"
#include "engine/render/Marks.h"
#include "engine/time/Timers.h"
#include "game/bosses/numbered/ShadowMonster.h"
#include "game/bosses/pieces/BossSkillBase.h"
#include "game/bosses/pieces/FireBallSkill.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/monsters/DieEffect.h"
#include "game/selfplay/Newcomer.h"
#include "tests/support/Battle.h"

using DataStruct::RoleType;

namespace {

struct Case {
  int key;
  std::set<int> harmless = {};  // skills (from 1) that hurt nobody by themselves
};

const Case kBosses[] = {{1},        {2},        {3},        {7, {1}},      {9, {1}},
                        {302, {1}}, {303, {3}}, {301, {3}}, {304, {1}},    {305},
                        {306, {3}}, {307, {3}}, {308, {2}}, {309, {2, 3}}, {3091, {2, 3}},
                        {15, {2}},  {24}};

// Who has so much more than his whole life outlives even what kills.
constexpr int64_t kMuch = 1'000'000'000'000, kWhole = kMuch / 10'000;
constexpr float kLongest = 900, kLongestSkill = 12, kStartsAnew = 15;  // seconds of the game
constexpr float kTorn = 6;  // vampire and leech hold on to whoever does not run away
// A house may keep a skill from whoever stands still: after so long without news the squad walks
// on.
constexpr float kWaits = 20, kWalks = 4, kTurns = 2.4f;

class BossDuels : public BattleTest {
 protected:
  // In the order in which they are played.
  static std::vector<int> StreetsWith(int key) {
    std::vector<int> streets;
    const auto has = [&](const List<int>& rows) {
      return std::ranges::any_of(rows, [&](int id) {
        const auto* row = ReadMonsterTable::_Instance->AllMonsterDataDic.Find(id);
        return row && row->Key == key && row->Type == DataStruct::MonsterType::Boss;
      });
    };
    for (const auto& [id, stage] : ReadStageStaticData::_instance->StageDataList)
      if (stage.Play_Type == DataStruct::PlayType::NORMAL &&
          std::ranges::any_of(stage._boss_list, has))
        streets.push_back(id);
    return streets;
  }

  static bool IsTheBoss(const SceneObject& enemy) {
    const auto large = enemy.Get<MonsterBase>();
    return large && large->baseAttribute.Type == DataStruct::MonsterType::Boss &&
           !enemy.Get<ShadowMonster>() && large->_is_reward;  // copies drop nothing
  }

  // All others fall before they can do anything.
  static Ref<MonsterBase> KillAllButTheBoss() {
    Ref<MonsterBase> boss;
    for (SceneObject* enemy : World::AllWithTag("Monster"))
      if (auto zombie = enemy->Get<CommonMonsterBase>())
        zombie->MonsterBeHit(kMuch, RoleType::No_Role, 0);
    for (DieEffect* shards : World::All<DieEffect>()) World::Destroy(shards->object);
    std::vector<SceneObject*> enemies = World::AllWithTag("MonsterBoss");
    for (SceneObject* below : World::AllWithTag("Mouse"))
      enemies.push_back(below);  // in the ground
    for (SceneObject* enemy : enemies) {
      const auto large = enemy->Get<MonsterBase>();
      if (IsTheBoss(*enemy))
        boss = large;
      else if (large && !large->_is_death)
        large->UpdateHp(-large->CurrentHp);
    }
    return boss;
  }

  // Heals everybody; answers what they had lost.
  static int64_t HealSquad() {
    int64_t lost = 0;
    for (RoleController* hero : SoldierMgr::Squad()) {
      if (hero->_role_max_hp == kWhole) lost += kMuch - hero->_role_hp;
      hero->_role_hp = kMuch, hero->_role_max_hp = kWhole;
    }
    return lost;
  }

  void EnterStageWith(int key) {
    ASSERT_FALSE(StreetsWith(key).empty());
    const int stage = StreetsWith(key).front();
    Enter(stage, UIDatamManager::GetScenesName(
                     ReadStageStaticData::_instance->GetDataByID(stage).Play_Scene));
  }

  // Of its skills alone in half a minute, for each hero, in blows of that boss.
  float DamageOf(int key, bool dodges) {
    Chance::Seed(7);
    EnterStageWith(key);
    float damage = 0, fought = 0;
    drive::Until(
        [&] {
          const Ref<MonsterBase> boss = KillAllButTheBoss();
          const int64_t lost = HealSquad();
          if (!boss || !boss->HasStarted()) return Newcomer::Steer();
          boss->UpdateHp(boss->TotleHp / 3 - boss->CurrentHp);
          const float blow = static_cast<float>(boss->AttackNumber * SoldierMgr::Squad().size());
          if (boss->boss_Animator->State() != "Attack") damage += static_cast<float>(lost) / blow;
          if (dodges)
            Newcomer::Steer();
          else
            drive::Stick(0, 0);
          fought += Time::delta;
          return fought > 30;
        },
        kLongest);
    EXPECT_GT(fought, 0) << "boss " << key << " never came";
    drive::Stick(0, 0);
    return damage;
  }

  struct Skill {
    bool isBusy, rests;
  };
  static std::vector<Skill> SkillsOf(const MonsterBase& boss) {
    std::vector<Skill> skills;
    if (const auto pieces = boss.Get<BossNew::BossController>())
      for (const SkillPiece* skill : pieces->m_Skills)
        skills.push_back({pieces->m_State >= EliteState::Ready, skill->m_NeedTime > 0});
    if (const auto ball = boss.Get<BossNew::FireBallSkill>())  // its copy is its third
      skills.push_back({skills[0].isBusy, ball->m_Shadow != nullptr});
    for (const SkillBase* skill : boss.object->GetAll<SkillBase>())
      skills.push_back({skill->bossMonster->CurrentBossState != BossMonster::BossState::Normal,
                        skill->IsSkillCD});
    return skills;
  }
  static std::set<int> NumbersOf(const std::vector<Skill>& skills) {
    std::set<int> numbers;
    for (size_t skill = 1; skill <= skills.size(); skill++) numbers.insert(static_cast<int>(skill));
    return numbers;
  }
};

class BossFights : public BossDuels, public testing::WithParamInterface<Case> {
 protected:
  void Fight() {
    EnterStageWith(GetParam().key);
    std::set<int> all, cast, hurt = GetParam().harmless, rested;
    int latest = 0;
    float busy = 0, longest = 0, since = 0, held = 0, quiet = 0;
    size_t seen = 0;
    vec3 birthplace{0};
    const double end = Time::now + kLongest;
    drive::Until(
        [&] {
          const Ref<MonsterBase> boss = KillAllButTheBoss();
          const int64_t lost = HealSquad();
          if (!boss || boss->_is_death || !boss->HasStarted())
            return Newcomer::Steer() || Time::now > end;
          quiet = cast.size() + hurt.size() > seen ? 0 : quiet + Time::delta;
          seen = cast.size() + hurt.size();
          const float turn = std::floor(quiet / (kWaits + kWalks)) * kTurns;
          if (std::fmod(quiet, kWaits + kWalks) > kWaits)
            drive::Stick(std::sin(turn), std::cos(turn));
          else
            drive::Stick(0, 0);
          const std::vector<Skill> skills = SkillsOf(*boss);
          busy = skills[0].isBusy ? busy + Time::delta : 0;
          longest = std::max(busy, longest);
          if (busy == 0) held = 0;
          all = NumbersOf(skills);
          for (const int slot : all)
            if (!skills[static_cast<size_t>(slot - 1)].rests)
              rested.erase(slot);
            else if (rested.insert(slot).second)
              cast.insert(latest = slot);
          if (lost > 0 && latest && boss->boss_Animator->State() != "Attack") hurt.insert(latest);
          // Some skills are for whoever is far away.
          if (birthplace == vec3(0)) birthplace = boss->object->Position();
          if ((busy > 0 && IsDue(held, kTorn) && !boss->object->HasTag("Mouse")) ||
              (busy == 0 && IsDue(since, kStartsAnew)))
            boss->object->SetPosition(birthplace);
          const int64_t little = boss->TotleHp / 6;  // it knows all its skills then
          const bool isSeen = cast == all && hurt == all && busy == 0;
          boss->UpdateHp(isSeen ? -boss->TotleHp : little - boss->CurrentHp);
          return Time::now > end;
        },
        kLongest);
    drive::Stick(0, 0);
    EXPECT_GE(all.size(), 3u);
    EXPECT_EQ(cast, all) << "casts";
    EXPECT_EQ(hurt, all) << "take effect";
    EXPECT_LT(longest, kLongestSkill) << "stood in a skill";
    EXPECT_TRUE(Newcomer::IsOver());
  }
};

}  // namespace

TEST_P(BossFights, ShowAllTheirSkills) { Fight(); }

// What a player sees of them: a squad as strong as the street asks shoots, runs and soon has won.
TEST_P(BossFights, ShowAllTheirSkillsToAnOrdinarySquad) {
  constexpr size_t kFights = 3;
  const std::vector<int> streets = StreetsWith(GetParam().key);
  std::set<int> all, seen;
  for (size_t fight = 0; fight < kFights; fight++) {
    Chance::Seed(static_cast<uint64_t>(Setting("SEED", 7)) + fight);
    trial::StartForBattles();
    Newcomer::Graduate();
    const int street = streets[fight * streets.size() / kFights];
    trial::BringTo(street, {RoleType::Role_MachineGun, RoleType::Role_Medic, RoleType::Role_Shotgun,
                            RoleType::Role_Engineer, RoleType::Role_Player});
    trial::Enter({street});
    EXPECT_TRUE(drive::Until(
        [&] {
          for (const SceneObject* enemy : World::AllWithTag("MonsterBoss"))
            if (IsTheBoss(*enemy) && enemy->Get<MonsterBase>()->HasStarted()) {
              const std::vector<Skill> skills = SkillsOf(*enemy->Get<MonsterBase>());
              all = NumbersOf(skills);
              for (const int slot : all)
                if (skills[static_cast<size_t>(slot - 1)].rests) seen.insert(slot);
            }
          return Newcomer::Steer();
        },
        kLongest));
    drive::Stick(0, 0);
  }
  EXPECT_GE(all.size(), 3u);
  EXPECT_EQ(seen, all);
}

// Red ground is there to be left.
TEST_F(BossDuels, WhoDodgesTakesHalfTheDamageAtMost) {
  float standing = 0, dodging = 0;
  std::string each;
  for (const Case& one : kBosses) {
    const float stands = DamageOf(one.key, false), dodges = DamageOf(one.key, true);
    each += fmt::format("boss {}: {:.2f} standing, {:.2f} dodging\n", one.key, stands, dodges);
    standing += stands;
    dodging += dodges;
  }
  EXPECT_GT(standing, 0);
  EXPECT_LE(dodging, standing / 2) << each;
}

// Nobody is hurt where the ground was not red a moment ago. What holds on to him may go on.
// SEED=8 fights other battles.
TEST_F(BossDuels, RedGroundComesBeforeEveryBlow) {
  constexpr double kMoment = 3, kHoldsOn = 1;  // seconds; what was shot needs its time to arrive
  constexpr float kBody = 1;                   // units
  for (const Case& one : kBosses) {
    SCOPED_TRACE(fmt::format("boss {}", one.key));
    Chance::Seed(Setting("SEED", 7));
    EnterStageWith(one.key);
    std::map<const RoleController*, double> red, hurt;
    float fought = 0;
    drive::Until(
        [&] {
          const Ref<MonsterBase> boss = KillAllButTheBoss();
          for (const RoleController* hero : SoldierMgr::Squad()) {
            for (const Zone* zone : World::All<Zone>())
              if (zone->Depth(hero->object->Position()) > -kBody) red[hero] = Time::now;
            if (!boss || hero->_role_max_hp != kWhole || hero->_role_hp == kMuch) continue;
            const bool isTold =
                Time::now - red[hero] < kMoment || Time::now - hurt[hero] < kHoldsOn;
            EXPECT_TRUE(isTold) << "in " << boss->boss_Animator->State();
            hurt[hero] = Time::now;
          }
          HealSquad();
          if (!boss || !boss->HasStarted()) return Newcomer::Steer();
          boss->UpdateHp(boss->TotleHp / 3 - boss->CurrentHp);
          drive::Stick(0, 0);
          fought += Time::delta;
          return fought > 40;
        },
        kLongest);
    EXPECT_GT(fought, 0) << "it never came";
  }
}

INSTANTIATE_TEST_SUITE_P(All, BossFights, testing::ValuesIn(kBosses),
                         [](const auto& one) { return fmt::format("Boss{}", one.param.key); });
