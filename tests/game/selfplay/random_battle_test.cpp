// Somebody who pushes the stick anywhere and hits every button, on a machine that stutters: each
// battle still ends in victory or defeat and pays its loot once. Each seed is a new player who
// fights every stage of the first chapter, or twelve runs of the epic challenge, or at the tower.
// An error names the seed that repeats it.
// A veteran has come to any place of the game, and anything happens to him there.
//   BATTLES=1000 SEED=1 build-sanitize/tests --gtest_filter='*RandomPlay.*:*RandomVeterans.*'
// GTEST_TOTAL_SHARDS=8 GTEST_SHARD_INDEX=0 (to 7) before it shares them among eight processes.
#include <fmt/format.h>

#include "engine/content/Load.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Log.h"
#include "engine/platform/WallClock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Pointer.h"
#include "game/battle/Mode.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/airdrops/ItemBoxManager.h"
#include "game/battle/drops/DropItemData.h"
#include "game/battle/drops/DropItemManage.h"
#include "game/battle/drops/DropKind.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/battle/escape/EscapeGameRule.h"
#include "game/battle/tower/DefenseStageDataManage.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/HelperParseString.h"
#include "game/foundation/tables/ReadAirdropData.h"
#include "game/foundation/tables/ReadChapterData.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/foundation/tables/ReadTaskData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleBase.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/Enemy.h"
#include "game/profile/PlayerConfig.h"
#include "game/rewards/ChestDataManage.h"
#include "tests/support/RandomPlayer.h"
#include "tests/support/Sounds.h"

namespace {

using enum DropType;
using DataStruct::RoleType;
using Things = std::map<DropType, int64_t>;  // of chests: how many

constexpr int kChapter = 1001, kStagesOfChapter = 12, kChest = 1001;
constexpr int kEpicRun = 0, kTowerRun = -1, kStageWithAirdrops = 1107;
constexpr float kLootFactors[] = {1, 1.1f, 1.3f, 1.5f};  // by difficulty
constexpr int kEndlessMedals = 220, kEndlessMedalsOfAVip = 330;
constexpr int kLongestFight = 1800 * 55, kLongestResult = 120 * 55;  // frames
constexpr int kLongestStay = 120 * 55;                               // of who closes the window

struct Ending {
  bool keepsAll;           // a lost street keeps the gold alone
  bool isVip;              // half as much gold and medals on top
  bool isDoubled = false;  // an ad doubles the amounts and makes chests better, not more
  float times = 1;         // a whole epic run
  int64_t medals = 0;      // for coming at all
};

// Everything that fell to the ground in one battle, counted without the battle's own tallies.
class Ledger {
 public:
  explicit Ledger(float factor) : factor_(factor) {}

  void Look() {
    if (!DropItemManage::_instance) return;
    for (const SceneObject* drop : DropItemManage::_instance->Drops()) {
      if (!drop || drop->Number() <= newest_) continue;
      newest_ = drop->Number();
      const DropItemData& data = *drop->Get<DropItemData>();
      const bool isTooLate = StageDataManage::_instance->_is_game_over && !data._is_receive;
      if (isTooLate || !DropKind::Of(data._drop_type).count) continue;  // or it works at once
      const bool isChest = data._drop_type == CHEST;
      double& worth = worth_[data._drop_type];
      worth += isChest ? 1 : static_cast<double>(factor_ * static_cast<float>(data._drop_number));
      found_[data._drop_type] = static_cast<int64_t>(worth + 1e-3);
    }
  }

  Things AddedTo(Things owned, const Ending& ending) {
    found_[MILITARYEXPLOITS] += 0;
    for (auto [type, amount] : found_) {
      if (!ending.keepsAll && type != GOLD) continue;
      if (ending.isVip && type == GOLD) amount += std::llrint(static_cast<double>(amount) / 2);
      if (ending.isVip && type == MILITARYEXPLOITS) amount += amount / 2;
      if (type == MILITARYEXPLOITS) amount += ending.medals;
      if (type != CHEST)
        amount =
            std::llrint(ending.times * static_cast<double>(amount)) * (ending.isDoubled ? 2 : 1);
      owned[type] += amount;
    }
    return owned;
  }

 private:
  float factor_;
  uint64_t newest_ = 0;
  std::map<DropType, double> worth_;
  Things found_;
};

class RandomPlay : public BattleTest, public testing::WithParamInterface<int> {
 protected:
  Things Owned() {
    return {{GOLD, Player().GetGoldNumber()},
            {DIAMOND, Player().GetDiamondNumber()},
            {SHOVEL, Player()._save_data._shovel},
            {MILITARYEXPLOITS, Player()._save_data._military_exploits},
            {TACTICALGUIDE, Player()._save_data._tacticalGuide},
            {CHEST, std::ssize(ChestDataManage::_instance->_save_data)}};
  }

  // The dead of this chapter carry little but gold, and a defeat should have something to lose.
  static void DropSomething() {
    const auto type = static_cast<DropType>(Chance::Int(int(GOLD), int(TACTICALGUIDE) + 1));
    const vec3 place{Chance::Float(-30, 30), 0, Chance::Float(-30, 30)};
    DropItemManage::_instance->DropItemByType(type, type == CHEST ? kChest : Chance::Int(1, 20),
                                              place);
  }

  virtual void GetReady(int stage) {}
  virtual void Meanwhile() {}  // in each frame

  void Play() {
    // However strong the squad is, the tower falls within some minutes.
    if (const auto tower = DefenseTowerManager::_instance; tower && Time::scale > 0 && OneIn(400))
      tower->HitPlayer(INT64_MAX, false);
    if (RandomPlayer::IsFighting() && OneIn(300)) DropSomething();
    Meanwhile();
    RandomPlayer::Play({.givesUp = false, .settles = settles_});
  }

  // A third of the squads cannot lose, a third falls at the first bites, a third is as it comes.
  static void DrawStrength() {
    drive::Frames(30);  // they have their numbers
    const int draw = Chance::Int(0, 3);
    for (RoleController* hero : SoldierMgr::Squad()) {
      if (draw == 0) {
        hero->_role_hp = hero->_role_max_hp = int64_t(1) << 40;
        hero->_role_base->_role_data.Attack *= 20;
      } else if (draw == 1) {
        hero->_role_hp = 1;
        hero->_role_base->_role_data.Attack /= 2;
      }
    }
  }

  static std::string Situation() {
    std::string text = fmt::format(
        "{}, time runs {} times, {} enemies, {} heroes:", World::SceneName(), Time::scale,
        MonsterManage::_instance ? MonsterManage::_instance->monster_life_number() : -1,
        SoldierMgr::_instance ? SoldierMgr::_instance->HandleOnGetSoldierCount() : -1);
    for (const char* tag : {"Monster", "MonsterBoss", "Player"})
      for (const SceneObject* who : World::AllWithTag(tag))
        text += fmt::format(" {} at {:.0f} {:.0f} {:.0f}", who->name, who->Position().x,
                            who->Position().y, who->Position().z);
    text += "; buttons:";
    for (const Button* button : World::All<Button>())
      text += fmt::format(" {} ({})", button->object->name, ui::WhyNotTappable(*button->object));
    return text;
  }

  // The first stage is fought with its lesson. Most stages of this chapter have no button for the
  // speed, but they run at the one that was saved.
  void Begin(int stage) {
    Player().SetNavalGuideStep(stage == kFirstStage ? 0 : 5);
    Player()._stage_difficulty = Chance::Int(0, std::size(kLootFactors));
    Player()._save_data.GlobleTimeScale = 1 + .5f * static_cast<float>(Chance::Int(0, 5));
    Player()._survive_chapter = 1;
    GetReady(stage);
    Services().adWatched = !OneIn(4);
    if (stage == kEpicRun)
      BeginEpicRun();
    else if (stage == kTowerRun)
      BeginTowerRun();
    else
      Enter(stage, UIDatamManager::GetScenesName(
                       ReadStageStaticData::_instance->GetDataByID(stage).Play_Scene));
    DrawStrength();
  }

  static CavernSave& Epic() { return CavernStageDataManage::_instance->_save_data; }
  void BeginEpicRun() {
    CavernStageDataManage::_instance->OpenCavernStage();
    CavernStageDataManage::_instance->StartPlay();
    Epic()._is_open_endless = OneIn(4);
    Epic()._difficulty = Epic()._is_open_endless ? 60 : Chance::Int(1, 4);
    Epic()._endless_level_new = 0;
    settles_ = Epic()._is_open_endless || OneIn(3);
    const int place = 10 * Chance::Int(1, 4) + Chance::Int(1, 5);
    trial::Enter({.stage = kStageWithAirdrops,
                  .mode = DataStruct::PlayType::CAVERN,
                  .scene = UIDatamManager::GetScenesName(DataStruct::PlayScene(place))});
  }

  // From anywhere between the first layer and the thirtieth.
  void BeginTowerRun() {
    settles_ = OneIn(3);
    DefenseStageDataManage::_instance->_save_data.advanceLayer = Chance::Int(0, 7);
    trial::Enter({.stage = kStageWithAirdrops,
                  .mode = DataStruct::PlayType::DEFENSE,
                  .scene = UIDatamManager::GetDefenseScenesName(Chance::Int(1, 4))});
  }

  // Where everything that can be touched is, to the last bit.
  void NoteCourse() {
    for (const Collider* body : World::All<Collider>()) {
      const vec3 place = body->object->Position();
      course_ = Fingerprint(&place, sizeof place, course_);
    }
  }

  // What is paid for the battle whose result is known.
  Ending EndingOf(int stage) {
    const bool hasWon = Result().gameState == GameSettlementState::Victory;
    const bool isEndless = stage == kEpicRun && MonsterManage::_instance->_play_difficulty > 60;
    Ending ending{hasWon || stage == kEpicRun, Player().IsVIP()};
    if (isEndless) ending.medals = ending.isVip ? kEndlessMedalsOfAVip : kEndlessMedals;
    ending.isDoubled = Stage()._is_up_ad;
    if (Stage()._cavern_show_reward) ending.times = Stage()._cavern_up_pro;
    return ending;
  }

  // In any frame, once or twice. The next start finds what leaving by the pause card pays.
  void FightAndCloseWindow(int stage) {
    const Things before = Owned();
    ASSERT_NO_FATAL_FAILURE(Begin(stage));
    const Ref<StageDataManage> battle = StageDataManage::_instance;
    Ledger loot(kLootFactors[Player()._stage_difficulty]);
    for (int frames = Chance::Int(0, kLongestStay); frames > 0 && !battle->_is_game_over; frames--)
      Play(), loot.Look();
    const bool isRun = !IsStreet(battle->_now_play_type);
    for (int times = Chance::Int(1, 3); times > 0; times--)
      PublicSettlement::SettleBeforeQuitting();
    EXPECT_TRUE(PublicSettlement::IsOver() || !isRun);
    const Things paid = PublicSettlement::IsOver() ? loot.AddedTo(before, EndingOf(stage)) : before;
    StartGame();
    EXPECT_EQ(Owned(), paid);
  }

  // From its first second until its scene is gone.
  void Fight(int stage) {
    const Things before = Owned();
    ASSERT_NO_FATAL_FAILURE(Begin(stage));
    const Ref<StageDataManage> battle = StageDataManage::_instance;
    Ledger loot(kLootFactors[Player()._stage_difficulty]);
    for (int frame = 0; !battle->_is_game_over; frame++) {
      ASSERT_LT(frame, kLongestFight) << "it never ends: " << Situation();
      if (frame == kLongestFight / 2) settles_ = true;  // neither side can beat the other
      Play();
      loot.Look();
      NoteCourse();
    }
    ASSERT_NE(Result().gameState, GameSettlementState::None);
    const bool hasWon = Result().gameState == GameSettlementState::Victory;
    if (hasWon && Stage()._now_play_type == DataStruct::PlayType::NORMAL)
      for (const Enemy* enemy : World::All<Enemy>())
        EXPECT_FALSE(IsLiveEnemy(*enemy->object)) << enemy->object->name << " still lives";
    Ending ending = EndingOf(stage);
    for (int frame = 0; battle; frame++) {
      ASSERT_LT(frame, kLongestResult) << "it cannot be left: " << Situation();
      if (PublicSettlement::IsOver()) ending = EndingOf(stage);
      Play();
    }
    EXPECT_EQ(Owned(), loot.AddedTo(before, ending));
    EXPECT_EQ(Time::scale, 1);
    won_ += hasWon;
    doubled_ += ending.isDoubled;
  }

  // One player's battles; a stage or kEpicRun.
  void FightAll(const std::vector<int>& battles) {
    for (const int stage : battles) {
      SCOPED_TRACE(fmt::format("SEED={}, stage {}", GetParam(), stage));
      LogRecorder log;
      Fight(stage);
      for (const LogLine& line : log.Lines())
        if (line.level == LogLevel::Error) ADD_FAILURE() << line.source << ": " << line.text;
      if (HasFailure()) return;
      Heroes().UnlockRoleByType(DataStruct::RoleType::Role_Shotgun);  // the first victory's gift
    }
    fmt::print("{} battles: {} won, {} doubled, course {:x}\n", battles.size(), won_, doubled_,
               course_);
  }

  bool settles_ = true;
  int won_ = 0, doubled_ = 0;
  uint64_t course_ = kNoPrint;
};

class SeededPlay : public RandomPlay {
 protected:
  uint64_t CourseOfANewPlayer(int seed, std::initializer_list<int> stages) {
    ChangeMachine();
    SetUp();
    Chance::Seed(seed);
    course_ = kNoPrint;
    for (const int stage : stages) Fight(stage);
    return course_;
  }
};

TEST_F(SeededPlay, TakesTheSameCourseWhateverRanBefore) {
  const uint64_t first = CourseOfANewPlayer(7, {1005, 1009});
  EXPECT_NE(CourseOfANewPlayer(8, {1008, 1005}), first);
  EXPECT_EQ(CourseOfANewPlayer(7, {1005, 1009}), first);
}

// Half of all heroes, some at their highest, against what any chapter has.
class RandomVeterans : public RandomPlay {
 protected:
  void SetUp() override {
    if (GetParam() % 3 == 0) UseChineseEdition();
    RandomPlay::SetUp();
    // Machines alone fall from the sky: what loot is worth is drawn as its crate opens.
    for (auto& [id, airdrop] : ReadAirdropData::_instance->AirdropDataList)
      if (airdrop.Open_Type < DataStruct::AirdropType::UP_Star) airdrop.Weight = 0;
    // Nor do finished tasks pay at midnight: they are no loot.
    for (auto& [id, task] : ReadTaskData::_instance->TaskDataList) task._reward_list = {};
    SceneObject* sounds = World::New("Sounds");
    sounds->Add<EffectSoundManager>();
    sounds->Keep();
  }

  int AnyBattle() {
    if (OneIn(5)) return kEpicRun;
    if (OneIn(5)) return kTowerRun;
    std::vector<int> stages;
    for (const auto& [id, chapter] : ReadChapterData::_instance->ChapterDataList)
      for (const int stage : chapter._stage_list) stages.push_back(stage);
    return Chance::Pick(stages);
  }

  // All streets before this one are won.
  void PassUpTo(int stage) {
    int last = 0;
    Player()._save_data._past_stage_list = {};
    for (const auto& [id, chapter] : ReadChapterData::_instance->ChapterDataList)
      for (const int one : chapter._stage_list) {
        if (one == stage) return last ? trial::PassUpTo(last) : void();
        if (IsStreet(ReadStageStaticData::_instance->GetDataByID(one).Play_Type)) last = one;
      }
  }

  void GetReady(int stage) override {
    if (stage > 0) {
      PassUpTo(stage);
      const auto mode = ReadStageStaticData::_instance->GetDataByID(stage).Play_Type;
      if (IsSurvival(mode)) Player()._survive_chapter = SurvivalChapterOf(mode);
    }
    std::vector<RolesDataSave*> heroes;
    std::vector<RoleType> squad{RoleType::Role_MachineGun};
    for (int hero = 2; hero <= DataStruct::kHeroNumber; hero++) {
      Heroes().UnlockRoleByType(RoleType(hero));
      if (OneIn(2)) squad.push_back(RoleType(hero));
    }
    for (RolesDataSave& hero : Heroes()._save_data) heroes.push_back(&hero);
    trial::Bring(heroes, OneIn(3) ? 1 : Chance::Unit());
    Player()._save_data._select_role_list = List(squad);
  }

  void Meanwhile() override {
    if (OneIn(300)) SomethingHappensOutside();
    if (RandomPlayer::IsFighting() && OneIn(200)) SomethingHappens();
  }

  static void SomethingHappensOutside() {
    switch (Chance::Int(0, 4)) {
      case 0:
        return ReadTextConfig::_instance->ChangeLanguage(Chance::Int(0, 10));
      case 1:
        return MoveClock(std::chrono::minutes(Chance::Int(-2000, 2000)));
      case 2:
        return drive::PressBack();
      default:
        return ui::LetGo();  // for another window
    }
  }

  static void SquadFalls() {
    for (RoleController* hero : SoldierMgr::Squad()) Fall(*hero);
  }
  static void Fall(RoleController& hero) {
    hero._role_hp = 0;
    hero.HitPlayer(kMuch);
  }
  static void EnemiesFall() {
    for (const Enemy* enemy : World::All<Enemy>())
      if (!enemy->IsGone() && IsLiveEnemy(*enemy->object)) HitEnemy(*enemy->object, {kMuch});
  }

  static void ReachTheExit(EscapeGameRule& escape) {
    escape.m_MoveMiddleEndFlag = true;
    for (const RoleController* hero : SoldierMgr::Squad())
      hero->object->SetPosition(escape.m_EndPoint - vec3(Chance::Float(-3, 3), 0, OneIn(3)));
  }

  static void SomethingHappens() {
    SoldierMgr& squad = *SoldierMgr::_instance;
    const std::vector<RoleController*> heroes = SoldierMgr::Squad();
    if (heroes.empty()) return EnemiesFall();  // while the others are on their way back
    if (const auto escape = MonsterManage::_instance->Get<EscapeGameRule>(); escape && OneIn(4))
      return ReachTheExit(*escape);
    RoleController& hero = *Chance::Pick(heroes);
    switch (Chance::Int(0, 10)) {
      case 0:
        return Fall(hero);
      case 1:
        return EnemiesFall();
      case 2:
        if (OneIn(4)) SquadFalls();
        return;
      case 3:  // in one frame, in any order
        if (OneIn(2)) EnemiesFall();
        if (OneIn(4)) SquadFalls(), EnemiesFall();
        return;
      case 4:
        return squad.UpStarAllRole();
      case 5:
        return squad.ChangeCaptain();
      case 6:
        return ItemBoxManager::_instance->LaunchBulletInDefenseModeImme(
            DataStruct::AirdropType(Chance::Int(7, 12)));
      case 7:
        return hero.VertigoState(LoadTemplate("Prefab/Effect/MergeStars"), Chance::Float(.1f, 3));
      case 8:
        return hero.MoveToPointByTime(hero.object->Position() + vec3(Chance::Float(-3, 3), 0, 0),
                                      Chance::Float(.1f, 1));
      default:
        squad.InitLandRole();
    }
  }

  static constexpr int64_t kMuch = int64_t(1) << 50;
};

TEST_P(RandomVeterans, EveryBattleEndsAndPaysItsLootOnce) {
  Chance::Seed(GetParam());
  if (OneIn(3)) PlayerConfig::_instance->ActivationVIP();
  for (int battle = 0; battle < kStagesOfChapter && !HasFailure(); battle++) {
    FightAll({AnyBattle()});
    drive::Seconds(1);
    const bool isHome = World::SceneName() == "MainUIScene";  // or fights his first battle again
    EXPECT_EQ(LoopsHeard(isHome), std::vector<std::string>()) << World::SceneName();
  }
}

TEST_P(RandomVeterans, WhoClosesTheWindowIsPaidOnceWhereverHeIs) {
  for (int battle = 0; battle < kStagesOfChapter && !HasFailure(); battle++) {
    ChangeMachine();
    SetUp();
    Chance::Seed(1000 * GetParam() + battle);
    if (OneIn(3)) PlayerConfig::_instance->ActivationVIP();
    const int stage = AnyBattle();
    SCOPED_TRACE(fmt::format("SEED={}, battle {}, stage {}", GetParam(), battle, stage));
    LogRecorder log;
    FightAndCloseWindow(stage);
    for (const LogLine& line : log.Lines())
      if (line.level == LogLevel::Error) ADD_FAILURE() << line.source << ": " << line.text;
  }
}

TEST_P(RandomPlay, EveryBattleEndsAndPaysItsLootOnce) {
  Chance::Seed(GetParam());
  if (OneIn(3)) PlayerConfig::_instance->ActivationVIP();
  const auto stages = ReadChapterData::_instance->ChapterDataList.At(kChapter)._stage_list.Items();
  ASSERT_EQ(stages.size(), kStagesOfChapter);
  FightAll(stages);
}

TEST_P(RandomPlay, EveryEpicRunEndsAndPaysItsLootOnce) {
  Chance::Seed(GetParam());
  if (OneIn(3)) PlayerConfig::_instance->ActivationVIP();
  FightAll(std::vector<int>(kStagesOfChapter, kEpicRun));
}

TEST_P(RandomPlay, EveryRunAtTheTowerEndsAndPaysItsLootOnce) {
  Chance::Seed(GetParam());
  if (OneIn(3)) PlayerConfig::_instance->ActivationVIP();
  FightAll(std::vector<int>(kStagesOfChapter, kTowerRun));
}

auto Seeds() {
  const int first = Setting("SEED", 1), battles = Setting("BATTLES", kStagesOfChapter);
  return testing::Range(first, first + (battles + kStagesOfChapter - 1) / kStagesOfChapter);
}

INSTANTIATE_TEST_SUITE_P(, RandomPlay, Seeds(), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(, RandomVeterans, Seeds(), testing::PrintToStringParamName());

}  // namespace
