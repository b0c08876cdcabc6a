// Somebody who waits for nothing: he taps, draws lists beyond their ends, goes back and changes the
// language while pages slide and popups swing. Once he lets go, all stands in its place.
//   ROUNDS=2000 SEED=1 build/tests --gtest_filter='*HurriedMenu.*'
#include <fmt/format.h>

#include "engine/platform/OutsideServices.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Scroll.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/UIBase.h"
#include "game/menus/LayerControler.h"
#include "game/services/LocalPeer.h"
#include "game/services/ServiceCards.h"
#include "tests/support/Board.h"
#include "tests/support/InPlace.h"
#include "tests/support/RandomPlayer.h"

namespace {

struct HurriedMenu : BoardTest, testing::WithParamInterface<int> {
  void ComeFar() {
    UseLocalPeer();
    if (OneIn(2)) ShowServicesInWindow();
    StartGame();
    Newcomer::Graduate();
    for (int hero = 2; hero <= DataStruct::kHeroNumber; hero++)
      if (OneIn(2)) Heroes().UnlockRoleByType(DataStruct::RoleType(hero));
    Player().ChangeGold(50'000, false, true);
    Player().ChangeDiamond(5'000, false, true);
    OpenAfter(Chance::Pick(std::vector{1005, 1010, 1106, 1310, 1810}));
    CloseCards();
  }

  void Act() {
    static vec2 last{360, 640};
    const std::vector<Button*> buttons = TappableButtons();
    switch (Chance::Int(0, 10)) {
      case 0:
        story_ += "back ";
        return drive::PressBack();
      case 1:
        ReadTextConfig::_instance->ChangeLanguage(Chance::Int(0, 10));
        story_ += "language ";
        return;
      case 2:  // and holds on
      case 3:
        last = {Chance::Float(60, 660), Chance::Float(200, 1100)};
        ui::Press(last);
        ui::MoveTo(last + vec2(Chance::Float(-400, 400), Chance::Float(-700, 700)));
        story_ += fmt::format("draw({:.0f} {:.0f}) ", last.x, last.y);
        return;
      case 4:  // a second time
        ui::Press(last), ui::Release();
        story_ += "again ";
        return;
      case 5:
      case 6:
        last = {72.f + 144 * static_cast<float>(Chance::Int(0, 5)), 60};
        ui::Press(last), ui::Release();
        story_ += fmt::format("tab({:.0f}) ", last.x);
        return;
      default:
        if (buttons.empty()) return;
        SceneObject& chosen = *Chance::Pick(buttons)->object;
        last = RectOf(chosen).Middle();
        story_ += chosen.Path() + " ";
        ui::Tap(chosen);
    }
  }

  // Whether to quit, to buy, to go on with a video.
  static void AnswerWhatStopsTime() {
    for (int i = 0; i < 40 && Time::scale == 0 && !Requests().quit; i++) {
      const std::vector<Button*> buttons = TappableButtons();
      drive::IsShown("QuitStay") ? drive::Tap("QuitStay")
                                 : !buttons.empty() && ui::Tap(*Chance::Pick(buttons)->object);
      drive::Seconds(1);
    }
  }

  static std::string WhatIsAmiss() {
    if (Time::scale == 0) return "time stands still";
    for (const ScrollView* list : World::All<ScrollView>())
      if (list->IsRunning() && list->IsBeyond()) return list->Where() + " is beyond its end";
    for (const UIBase* card : World::All<UIBase>()) {
      if (!card->thisLayer) continue;
      const SceneObject& shown = *card->thisLayer;
      if (card->layerType != UIBase::LayerType::Scale || !shown.IsVisible()) continue;
      const CanvasGroup* group = shown.Get<CanvasGroup>();
      if (!card->IsOpen()) return card->Where() + " is still there";
      if (shown.Scale() != vec3(1) || std::abs(std::remainder(shown.LocalEuler().z, 360.f)) > .01f)
        return card->Where() + " stands askew";
      if (group && group->alpha < 1) return card->Where() + " is pale";
    }
    const LayerControler& menu = *LayerControler::_instence;
    const SceneObject& page = *menu.goUIList[menu.lastButtonIndex];
    if (std::abs(page.Position().x - ui::ScreenSize().x / 2) > 1)
      return fmt::format("{} is at {}", page.Path(), page.Position().x);
    return WhoIsOutOfPlace();
  }
  static std::string WhatKeepsHimFromFighting() {
    const bool begins = drive::Until(
        [] { return IsInMenu() || UIDatamManager::_instance->gameState == GameState::Gaming; }, 20);
    return begins ? "" : "no battle in " + World::SceneName();
  }
  std::string story_;
};

TEST_P(HurriedMenu, StandsInItsPlaceOnceHeLetsGo) {
  Chance::Seed(GetParam());
  ComeFar();
  for (int round = 0; round < Setting("ROUNDS", 60) && !HasFailure(); round++) {
    story_.clear();
    for (int deeds = Chance::Int(2, 12); deeds > 0 && IsInMenu(); deeds--) {
      Act();
      const int frames = Chance::Int(0, 18);
      story_ += fmt::format("{} ", frames);
      drive::Frames(frames);
    }
    ui::LetGo();
    drive::Seconds(1);
    AnswerWhatStopsTime();
    drive::Seconds(2.5f);
    SCOPED_TRACE(fmt::format("round {}: {}", round, story_));
    const bool hasLeft = Requests().quit || !IsInMenu();
    if (!std::exchange(Requests().quit, false))
      EXPECT_EQ(hasLeft ? WhatKeepsHimFromFighting() : WhatIsAmiss(), "");
    if (hasLeft) ComeFar();
  }
}

INSTANTIATE_TEST_SUITE_P(, HurriedMenu, testing::Range(Setting("SEED", 1), Setting("SEED", 1) + 4),
                         testing::PrintToStringParamName());

}  // namespace
