// Somebody far into the game plays on for minutes, in the menu and in battles. Then menu and
// battle look as after a new start with the same saves: nothing of what he did hangs on, and
// nothing of it was left unsaved.
//   SEED=1 SEEDS=100 build/tests --gtest_filter='*LivedOn.*'
#include <fmt/format.h>

#include "engine/platform/Files.h"
#include "engine/platform/Machine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/services/LocalPeer.h"
#include "tests/support/Board.h"
#include "tests/support/RandomPlayer.h"

namespace {

constexpr int kMinutes = 5;
const trial::Battle kModes[] = {{.stage = 1008},
                                {.stage = 1105},
                                {.stage = 10001},
                                {.stage = 1008, .mode = DataStruct::PlayType::CAVERN},
                                {.stage = 1008, .mode = DataStruct::PlayType::DEFENSE}};

struct LivedOn : BoardTest, testing::WithParamInterface<int> {
  using Look = std::map<std::string, std::string>;  // what each part of a screen shows, and where

  ~LivedOn() override { ui::SetScreenSize({720, 1280}); }

  void ComeFar() {
    UseLocalPeer();
    StartGame();
    Newcomer::Graduate();
    for (int hero = 1; hero <= DataStruct::kHeroNumber; hero++)
      if (OneIn(2)) Heroes().UnlockRoleByType(DataStruct::RoleType(hero));
    Player().ChangeGold(Chance::Int(0, 1'000'000), false, true);
    Player().ChangeDiamond(Chance::Int(0, 5'000), false, true);
    trial::PassUpTo(Chance::Pick(std::vector{1011, 1106, 1310, 1810, 11314, 20012}));
    StartAgain();  // through the title, which brings news and offers
  }
  void StartAgain() {
    trial::Quit();
    Requests().quit = false;
    drive::Load("Loding");
    ASSERT_TRUE(drive::Until(IsInMenu, 20));
  }

  void Play() {
    if (OneIn(40)) drive::Stick(Chance::Float(-1, 1), Chance::Float(-1, 1));
    if (OneIn(3000)) ReadTextConfig::_instance->ChangeLanguage(Chance::Int(0, 10));
    if (OneIn(8000)) MoveClock(std::chrono::hours(Chance::Int(1, 30)));
    if (OneIn(15)) {
      const std::vector<Button*> buttons = TappableButtons();
      const vec2 place{Chance::Float(0, 720), Chance::Float(0, 1280)};
      if (buttons.empty() || OneIn(3))
        drive::Drag(place, place + vec2(0, Chance::Int(-1, 2) * 300), 2);
      else
        ui::Tap(*Chance::Pick(buttons)->object);
    }
    World::Step();
    if (Requests().quit) PassedStages().size() < 5 ? ComeFar() : StartAgain();
  }
  // Until there is something to leave behind: levels, wounds, crates, waves.
  static void FightInEachMode() {
    for (const trial::Battle& battle : kModes) {
      Begin(battle);
      trial::ProtectSquad();
      for (int second = 0; second < 40; second++) {
        drive::Seconds(1);
        if (!PublicSettlement::IsOver()) RemoveEnemies();
      }
      ComeHome();
    }
  }
  static void Begin(const trial::Battle& battle) {
    Player().GetMapStar(battle.stage);  // as the map does: loot depends on the last rating
    trial::Enter(battle);
    EXPECT_TRUE(drive::Until(HasBattleBegun, 15));
  }
  static void ComeHome() {
    drive::Stick(0, 0);
    drive::Seconds(10);  // whatever he tapped last has come
    if (IsInBattle() && !PublicSettlement::IsOver())
      PublicSettlement::_instance->SetData(GameSettlementState::Defeated, 1);
    const auto leave = [] {
      if (IsInBattle()) PublicSettlement::_instance->BackHome();
      return IsInMenu();
    };
    ASSERT_TRUE(drive::Until(leave, 30));
    drive::Seconds(2);
    CloseCards();
  }

  static std::string PathOf(const SceneObject& object) {
    const SceneObject* parent = object.Parent();
    if (!parent) return object.name;
    const auto all = parent->Children();
    return fmt::format("{}/{}{}", PathOf(*parent), std::ranges::find(all, &object) - all.begin(),
                       object.name);
  }
  static void See(const std::string& screen, Look& look) {
    Layout::ArrangeAll();
    const auto note = [&](const Graphic& part, const std::string& what) {
      const Rect& box = RectOf(*part.object);
      if (part.IsEnabled() && part.object->IsVisible() && part.Alpha() > 0 &&
          part.object->WorldScale().y > 0)
        look[screen + " " + PathOf(*part.object)] =
            fmt::format("{} at {:.0f} {:.0f}", what, box.Middle().x / 8, box.Middle().y / 8);
    };
    for (const Text* text : World::All<Text>()) note(*text, text->Shown());
    for (const Image* image : World::All<Image>()) note(*image, image->SpritePath());
  }
  Look LookAround() {
    Look look;
    Chance::Seed(3);
    drive::Load("MainUIScene");
    drive::Seconds(3);
    CloseCards();
    for (const int tab : {kMap, kInformation, kHeroes, kChests, kShop}) {
      SceneObject* button = drive::At("Tab" + std::to_string(tab));
      EXPECT_TRUE(drive::Tap(button)) << ui::WhyNotTappable(*button);
      drive::Seconds(3);
      CloseCards();  // headquarters offer VIP once a day
      See(fmt::format("tab {}", tab), look);
    }
    for (const trial::Battle& battle : kModes) {
      Chance::Seed(3);
      Begin(battle);
      drive::Seconds(.5f);
      See("battle " + std::to_string(&battle - kModes), look);
    }
    return look;
  }
};

TEST_P(LivedOn, LooksAsAfterANewStart) {
  Chance::Seed(GetParam());
  ComeFar();
  for (int frame = 0; frame < kMinutes * 60 * 55; frame++) Play();
  if (OneIn(2)) ui::SetScreenSize({720, 1560});
  ASSERT_NO_FATAL_FAILURE(ComeHome());
  FightInEachMode();
  if (PassedStages().empty()) return;  // he has just started over
  const auto saves = PrivateFolder(),
             aside = saves.parent_path() / (saves.filename().string() + "-aside");
  constexpr auto kAll = std::filesystem::copy_options::recursive;
  std::filesystem::copy(saves, aside, kAll);
  const Look lived = LookAround();
  trial::Quit();
  std::filesystem::remove_all(saves);
  std::filesystem::rename(aside, saves);
  ASSERT_NO_FATAL_FAILURE(StartAgain());
  for (const auto& [part, shown] : LookAround()) {
    const auto before = lived.find(part);
    EXPECT_EQ(before == lived.end() ? "nothing" : before->second, shown) << part;
  }
}

INSTANTIATE_TEST_SUITE_P(, LivedOn,
                         testing::Range(Setting("SEED", 1),
                                        Setting("SEED", 1) + Setting("SEEDS", 2)),
                         testing::PrintToStringParamName());

}  // namespace
