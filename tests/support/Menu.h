// The fixture for the menu, after the tutorial.
#pragma once
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <functional>

#include "engine/audio/AudioSource.h"
#include "engine/audio/Sound.h"
#include "engine/platform/SaveFiles.h"
#include "engine/play/Driver.h"
#include "engine/ui/Button.h"
#include "game/foundation/sound/EffectSoundType.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/OpenChestLayer.h"
#include "game/selfplay/Newcomer.h"
#include "game/services/ADLoading.h"
#include "game/store/gifts/OfferChain.h"
#include "game/store/gifts/PackagePopup.h"
#include "tests/support/TestMachine.h"

// The menu's first opening reminds of what is on offer: the player closes that card.
inline void EnterMenu(bool seesOffers = false) {
  const bool isFirst = !seesOffers && !UIDatamManager::_instance->Now_Select_Map->is_init;
  drive::Load("MainUIScene");
  drive::Seconds(1);
  const auto isReminded = [] { return PackagePopup::instance->IsOpen(); };
  if (!isFirst || !OfferChain::IsAnyOn() || !drive::Until(isReminded, 3)) return;
  PackagePopup::instance->CloseLayer();
  drive::Seconds(1);
}

class MenuTest : public TestMachine {
 protected:
  enum Tab { kInformation, kHeroes, kMap, kChests, kShop };

  MenuTest() {
    StartGame();
    Newcomer::Graduate();
  }
  ~MenuTest() override { World::Reset(); }

  void StartGame() { trial::Start(); }  // again: as after quitting
  bool seesOffers = false;
  void OpenMenu(Tab tab = kMap) {
    EnterMenu(seesOffers);
    if (tab != kMap) Touch({"Tab" + std::to_string(tab)});
  }
  // He plays in a process of his own that is killed in the end, and starts the game again.
  void KilledAfter(const std::function<void()>& play) {
    const pid_t player = fork();
    if (player == 0) {
      savesWait = false;  // as in the game's window
      const LogRecorder log(LogLevel::Error);
      [&]() noexcept { play(); }();  // else the test runner would go on with the next tests in here
      for (const LogLine& line : log.Lines())
        fmt::print(stderr, "{}: {}\n", line.source, line.text);
      if (!log.Lines().empty()) _exit(1);
      raise(SIGKILL);
    }
    int status = 0;
    waitpid(player, &status, 0);
    ASSERT_EQ(status, SIGKILL);
    StartGame();
  }
  // By the screen that waits for the store or a video.
  static bool IsCovered() { return ADLoading::_instance->gray_mask->IsOn(); }
  static bool IsHeard(EffectSoundType sound) {
    return std::ranges::any_of(World::All<AudioSource>(), [sound](const AudioSource* source) {
      return source->IsPlaying() && source->clip && source->clip->number == static_cast<int>(sound);
    });
  }
  // Closes every popup over the menu, until no more comes. Returns the buttons tapped for it; `see`
  // is called before each tap.
  static std::vector<std::string> CloseCards(const std::function<void(const std::string&)>& see =
                                                 [](const std::string&) {}) {
    constexpr const char* kButtons[] = {"DayGiftGet",
                                        "GiftOk",
                                        "ThanksOk",
                                        "OffersCard/Body/Close",
                                        "FoundOk",
                                        "RewardOk",
                                        "RewardsOk",
                                        "NewHeroBody",
                                        "OwedTake",
                                        "TakenOk",
                                        "OfferCard/Body/Close",
                                        "FindsOk",
                                        "VipCard/Body/Close",
                                        "NoticeOk",
                                        "SaleCard/Body/Close",
                                        "SkillOk",
                                        "ServiceOk",
                                        "VipBackCard/Dim",
                                        "DugGift/Body/Close",
                                        "HeroBack/Body/Close",
                                        "ChestTipOk",
                                        "SignNow",
                                        "SignCard/Body/Close",
                                        "FreeAdCard/Body/Close"};
    std::vector<std::string> tapped;
    for (int quiet = 0; quiet < 4 && tapped.size() < 60; quiet++) {
      drive::Seconds(0.5f);
      for (const char* button : kButtons)
        if (drive::IsShown(button) && (see(button), drive::Tap(button))) {
          tapped.push_back(button);
          quiet = 0;
        }
    }
    return tapped;
  }
  // After midnight: the open menu is built anew, with popups that this closes.
  static void WaitForNewDay() {
    ASSERT_TRUE(drive::Until([] { return !Player().IsNewDay(); }, 10));
    drive::Seconds(2);
    CloseCards();
  }
  static void CloseReveal() {
    const OpenChestLayer& reveal = *OpenChestLayer::_instence;
    EXPECT_TRUE(reveal.IsOpen());
    for (int i = 0; i < 300 && reveal.IsOpen(); i++) {
      for (const Ref<Button>& way :
           {reveal.getRewardButton, reveal.upLayerComfirmButton, reveal.BgButton})
        drive::Tap(way->object);
      drive::Seconds(0.2f);
    }
    EXPECT_FALSE(reveal.IsOpen());
    drive::Seconds(1.5f);
  }
  void Touch(const std::vector<std::string>& buttons) {  // one after the other, as a player would
    for (const std::string& button : buttons) {
      ASSERT_TRUE(drive::Tap(button)) << button;
      drive::Seconds(1);
    }
  }
  void StartOver() { Touch({"TopBar/Settings", "ResetButton", "Start", "ResetGo"}); }
};
