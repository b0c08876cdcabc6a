// Somebody who pushes the stick anywhere and hits every key, on a machine that stutters: each
// battle still ends in victory or defeat and pays its loot once.
//   BATTLES=1000 SEED=1 build-sanitize/tests --gtest_filter='RandomPlay.*'
#include <fmt/format.h>

#include <cstdlib>

#include "engine/object/Numbers.h"
#include "engine/platform/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/battle/MonsterManage.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"
#include "game/rewards/ChestDataManage.h"
#include "tests/Battle.h"

namespace {

constexpr int kStages[] = {1002, 1003, 1004, 1005, 1006, 1007, 1008, 1009, 1010, 1011};
constexpr std::string_view kWaysOut[] = {"MenuKey", "HomeKey", "ExitKey", "ReplayKey", "AdKey"};
constexpr float kLongest = 1800;  // seconds of the game

int Setting(const char* name, int usual) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : usual;
}

struct RandomPlay : BattleTest {
  struct Belongings {
    int64_t gold, gems, shovels, medals, guides;
    size_t chests;
    bool operator==(const Belongings&) const = default;
  };
  Belongings Owned() {
    return {Player().GetGoldNumber(),           Player().GetDiamondNumber(),
            Player()._save_data._shovel,        Player()._save_data._military_exploits,
            Player()._save_data._tacticalGuide, ChestDataManage::_instance->_save_data.size()};
  }
  // What the player owns once the tallies are paid; a defeat keeps the gold alone.
  static Belongings With(Belongings owned, bool hasWon) {
    const StageDataManage& stage = Stage();
    owned.gold += stage._stage_gold;
    if (!hasWon) return owned;
    owned.gems += stage._stage_diamond;
    owned.shovels += stage._stage_shovel;
    owned.medals += stage._stage_military_exploits;
    owned.guides += stage._stage_tacticalGuide;
    owned.chests += stage._stage_chest_list.size();
    return owned;
  }

  static bool LeadsOut(const SceneObject* object) {
    for (; object; object = object->Parent())
      if (std::count(std::begin(kWaysOut), std::end(kWaysOut), object->name) > 0) return true;
    return false;
  }

  static void HitSomething() {
    const std::vector<Button*> keys = World::All<Button>();
    if (!keys.empty() && Chance::Int(0, 2) != 0) {
      SceneObject* key = Chance::Pick(keys)->object;
      if (!LeadsOut(key) && ui::WhyNotTappable(*key).empty()) ui::Tap(*key);
      return;
    }
    const vec2 point{Chance::Float(0, 720), Chance::Float(0, 1280)};
    const std::vector<SceneObject*> hit = ui::HitsAt(point);
    if (!hit.empty() && LeadsOut(hit.front())) return;
    ui::Press(point);
    World::Step();
    ui::Release();
  }

  // One frame of a player without a plan.
  static void Play() {
    if (Chance::Int(0, 40) == 0) drive::Stick(Chance::Float(-1, 1), Chance::Float(-1, 1));
    if (Chance::Int(0, 60) == 0) HitSomething();
    World::Step(Chance::Int(0, 30) == 0 ? Chance::Float(0, .3f) : Time::kFrame);
  }

  static void MakeSquadStrong() {
    ASSERT_TRUE(drive::Until([] { return SoldierMgr::_instance->_captain != nullptr; }, 5));
    drive::Frames(30);  // they have their numbers
    for (RoleController* hero : SoldierMgr::Squad()) {
      hero->_role_hp = hero->_role_max_hp = int64_t(1) << 40;
      hero->_role_attack *= 20;
    }
  }

  static bool GoHome() {
    drive::Stick(0, 0);
    const auto leave = [] {
      for (const char* key : {"HomeKey", "ExitKey"})
        if (drive::IsShown(key) && ui::WhyNotTappable(*drive::At(key)).empty()) drive::Tap(key);
      return World::SceneName() == "MainUIScene";
    };
    return drive::Until(leave, 30);
  }

  static std::string Situation() {
    std::string text = fmt::format(
        "{}, time runs {} times, {} enemies, {} heroes; keys:", World::SceneName(), Time::scale,
        MonsterManage::_instance ? MonsterManage::_instance->monster_life_number() : -1,
        SoldierMgr::_instance ? SoldierMgr::_instance->HandleOnGetSoldierCount() : -1);
    for (const Button* key : World::All<Button>())
      text += fmt::format(" {} ({})", key->object->name, ui::WhyNotTappable(*key->object));
    return text;
  }

  void Begin(int stage) {
    Player()._play_stage_id = stage;
    Player()._play_mode = DataStruct::PlayType::NORMAL;
    auto& menu = *UIDatamManager::_instance;
    menu.Now_Select_Map = menu.Last_Select_Map = std::make_shared<SelectMapData>();
    menu.Now_Select_Map->_id = stage;
    drive::Load(UIDatamManager::GetScenesName(
        ReadStageStaticData::_instance->GetDataByID(stage).Play_Scene));
  }
};

TEST_F(RandomPlay, EveryBattleEndsAndPaysItsLootOnce) {
  const int battles = Setting("BATTLES", 4), seed = Setting("SEED", 1);
  int won = 0;
  for (int i = 0; i < battles; i++) {
    const int stage = kStages[(i + seed) % std::size(kStages)];
    SCOPED_TRACE(fmt::format("BATTLES=1 SEED={} (stage {})", seed + i, stage));
    Chance::Seed(seed + i);
    LogRecorder log;
    Begin(stage);
    if (i % 2 == 1) MakeSquadStrong();  // or he would hardly see a victory
    const Belongings before = Owned();
    float played = 0;
    for (; Result().gameState == GameSettlementState::None && played < kLongest;
         played += Time::kFrame)
      Play();
    ASSERT_NE(Result().gameState, GameSettlementState::None) << "it never ends: " << Situation();
    const bool hasWon = Result().gameState == GameSettlementState::Victory;
    won += hasWon;
    ASSERT_TRUE(drive::Until([] { return Stage()._is_game_over; }, 60));
    const Belongings paid = With(before, hasWon);
    for (int frame = 0; frame < 300; frame++) Play();
    EXPECT_TRUE(GoHome()) << Situation();
    EXPECT_EQ(Owned(), paid);
    EXPECT_EQ(log.Count("", LogLevel::Error), 0);
    for (const LogLine& line : log.Lines())
      if (line.level == LogLevel::Error) ADD_FAILURE() << line.source << ": " << line.text;
    if (HasFailure()) break;
  }
  fmt::print("{} of {} battles won\n", won, battles);
}

}  // namespace
