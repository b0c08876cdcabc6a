// Somebody far into the game taps anywhere, beside the picture too: menus, the store, battles in
// every mode, over days. There is no error, never a minute without a button that answers him, and
// nobody beside his place in a row.
// Each seed is another profile and an hour of play; an error names the seed that repeats it.
//   HOURS=24 SEED=1 build-sanitize/tests --gtest_filter='*RandomTaps.*'
// Or the program is killed while he does so, every second time in the middle of saving.
//   KILLS=1000 build/tests --gtest_filter='SuddenTaps.*'
// GTEST_TOTAL_SHARDS=8 GTEST_SHARD_INDEX=0 (to 7) before it shares them among eight processes.
#include <fmt/format.h>
#include <sys/mman.h>

#include <map>

#include "engine/platform/Machine.h"
#include "engine/platform/OutsideServices.h"
#include "engine/ui/Button.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Rect.h"
#include "game/foundation/tables/ReadChapterData.h"
#include "game/foundation/tables/ReadChestData.h"
#include "game/menus/tutorial/MainSceneGuide.h"
#include "game/profile/PlayerConfig.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/PublicSettlement.h"
#include "game/services/LocalPeer.h"
#include "game/services/ServiceCards.h"
#include "tests/support/Board.h"
#include "tests/support/Fuse.h"
#include "tests/support/InPlace.h"
#include "tests/support/RandomPlayer.h"

using namespace std::chrono_literals;

namespace {

constexpr int kSecond = 55, kMinute = 60 * kSecond;  // frames
const int hours = Setting("HOURS", 0), minutes = hours ? 60 : 5;

struct Taps : BoardTest {
  // Between the first chapter and the last, with something to spend.
  void ComeFar() {
    if (OneIn(3)) UseChineseEdition();
    if (OneIn(2)) ShowServicesInWindow();  // he is asked
    UseLocalPeer();
    StartGame();
    Newcomer::Graduate();
    if (OneIn(3)) PlayerConfig::_instance->ActivationVIP();
    for (int hero = 1; hero <= DataStruct::kHeroNumber; hero++)
      if (OneIn(2)) Heroes().UnlockRoleByType(DataStruct::RoleType(hero));
    for (const auto& [id, chest] : ReadChestData::_instance->ChestDataList)
      if (OneIn(4)) Chests().AddChestByID(id);
    Player().ChangeGold(Chance::Int(0, 1'000'000), false, true);
    Player().ChangeDiamond(Chance::Int(0, 5'000), false, true);
    Player().ChangeShovel(Chance::Int(0, 20), false, true);
    std::vector<int> streets;
    for (const auto& [id, chapter] : ReadChapterData::_instance->ChapterDataList)
      for (int stage : chapter._stage_list) streets.push_back(stage);
    OpenAfter(Chance::Pick(streets));
  }

  // The first battle of all has nothing to press.
  static bool IsFighting() {
    return IsInBattle() && Time::scale > 0 &&
           UIDatamManager::_instance->gameState == GameState::Gaming;
  }

  static void Touch() {
    if (OneIn(60)) return drive::PressBack();
    if (std::vector<Button*> buttons = TappableButtons(); !buttons.empty() && !OneIn(3)) {
      ui::Tap(*Chance::Pick(buttons)->object);
      return;
    }
    // The tutorial's hand may point at a tile of the map, which is no button.
    const MainSceneGuide* guide = MainSceneGuide::_instence.get();
    if (guide && guide->IsPointing() && OneIn(8)) return drive::Drag(guide->Aim(), guide->Aim(), 2);
    const vec2 place{Chance::Float(-400, 1120), Chance::Float(-100, 1380)};
    const vec2 way = OneIn(4) ? vec2(Chance::Float(-400, 400), Chance::Float(-400, 400)) : vec2(0);
    drive::Drag(place, place + way, 2);
  }

  // They press, rest and wander while the first one taps.
  static void MoveOtherFingers() {
    const int finger = Chance::Int(1, 4);
    const std::vector<Button*> buttons = TappableButtons();
    const vec2 place = buttons.empty() || OneIn(2)
                           ? vec2(Chance::Float(0, 720), Chance::Float(0, 1280))
                           : Chance::Pick(buttons)->Get<Rect>()->Middle();
    if (OneIn(3))
      ui::Press(place, finger);
    else if (OneIn(2))
      ui::MoveTo(place, finger);
    else
      ui::Release(finger);
  }

  // What the machine around the game does.
  void LiveOn() {
    MoveClock(OneIn(60) ? Chance::Int(1, 30) * 1h : 1s);
    Services().buys = !OneIn(3);
    Services().adWatched = !OneIn(4);
    Services().adReady = !OneIn(5);
    Services().delay = OneIn(4) ? Chance::Float(5, 30) : OneIn(3) ? 2 : 0.1f;
    Services().replies.clear();
    if (OneIn(6)) Services().replies["loadGame"] = R"({"Code":500})";
    if (OneIn(6)) Services().replies["saveGame"] = R"({"Code":500})";
    if (OneIn(4)) Services().replies["onRewardedVideoClosed"] = std::nullopt;
    if (!std::exchange(Requests().quit, false)) return;
    if (PassedStages().size() < 5 && OneIn(2)) return ComeFar();  // he started over
    trial::Quit();
    drive::Load("Loding");
  }

  void Play(int frame) {
    if (OneIn(40)) drive::Stick(Chance::Float(-1, 1), Chance::Float(-1, 1));
    if (OneIn(15)) Touch();
    if (OneIn(20)) MoveOtherFingers();
    if (frame % kSecond == 0) LiveOn();
    OneIn(60) ? World::Step(Chance::Float(0, .3f)) : World::Step();
  }
};

struct RandomTaps : Taps, testing::WithParamInterface<int> {};

TEST_P(RandomTaps, NeverFailAndNeverLockAnybodyIn) {
  Chance::Seed(GetParam());
  ComeFar();
  int answered = 0;
  std::map<std::string, int> seconds;  // in each scene
  for (int frame = 0; frame < minutes * kMinute; frame++) {
    Play(frame);
    if (frame % kSecond == 0) {
      seconds[World::SceneName()]++;
      if (IsFighting() || !TappableButtons().empty()) answered = frame;
      ASSERT_LT(frame - answered, kMinute) << "nothing answers in " << World::SceneName();
      ASSERT_EQ(WhoIsOutOfPlace(), "");
    }
  }
  for (const auto& [scene, count] : seconds) fmt::print("{} s in {}\n", count, scene);
}

struct SuddenTaps : Taps {
  struct Owned {
    size_t streets, heroes;
    bool isVip;
  };
  static void CloseWindow() {  // as the program does, whatever is being shown
    PublicSettlement::SettleBeforeQuitting();
    SdkHolder::SendNewsAndWait();
  }
  static Owned Now() {
    return {PassedStages().size(), static_cast<size_t>(Heroes().GetUnlockRole().Count()),
            Player().IsVIP()};
  }
};

TEST_F(SuddenTaps, WhoIsKilledKeepsWhatHeHad) {
  constexpr int kKillsOfAProfile = 20;
  void* shared = mmap(nullptr, sizeof(Owned), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS,
                      -1, 0);  // with the process that is killed
  ASSERT_NE(shared, MAP_FAILED);
  Owned& had = *static_cast<Owned*>(shared);
  const int first = Setting("SEED", 1);
  for (int round = first; round < first + Setting("KILLS", 10) && !HasFailure(); round++) {
    SCOPED_TRACE(fmt::format("SEED={}", round));
    Chance::Seed(round);
    if ((round - first) % kKillsOfAProfile == 0) ComeFar();
    OpenMenu();
    had = Now();
    KilledAfter([&] {
      if (round % 2 == 0) Fuse::Light(Chance::Int(1, 40));
      const int frames = Chance::Int(1, 3 * kMinute);
      for (int frame = 0; frame < frames; frame++) {
        Play(frame);
        if (World::SceneName() != "Loding" && PlayerDataManage::_instance) had = Now();
      }
      if (OneIn(2)) CloseWindow();
    });
    const Owned has = Now();
    const bool startedOver =  // which first writes down what he paid for
        has.streets == 0 &&
        std::filesystem::exists(PrivateFolder() / "AchievementManagerAdjust.json");
    EXPECT_TRUE(startedOver || has.streets >= had.streets) << has.streets << " of " << had.streets;
    EXPECT_TRUE(startedOver || has.heroes >= had.heroes) << has.heroes << " of " << had.heroes;
    EXPECT_TRUE(startedOver || has.isVip >= had.isVip);
    for (const auto& file : std::filesystem::directory_iterator(PrivateFolder()))
      EXPECT_EQ(file.path().string().find(".damaged"), std::string::npos) << file;
  }
  munmap(shared, sizeof(Owned));
}

INSTANTIATE_TEST_SUITE_P(, RandomTaps,
                         testing::Range(Setting("SEED", 1),
                                        Setting("SEED", 1) + std::max(hours, 1)),
                         testing::PrintToStringParamName());

}  // namespace
