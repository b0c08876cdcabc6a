/*
 * Plays through the settings by tapping the menu's buttons, then compares what is shown, heard and
 * stored. The fixture loads the "Loding" scene first, because the tests reach the profile through
 * PlayerDataManage::_instance, and only then opens the menu. Taps are followed by a second of game
 * time, so that their effects have arrived before the next step. The world and the global
 * pictureQuality are shared state that is reset after each test.
 */
#include "engine/audio/AudioSource.h"
#include "engine/play/Driver.h"
#include "engine/render/WorldPicture.h"
#include "engine/ui/Text.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/profile/OnlineDataManage.h"
#include "game/profile/PlayerDataManage.h"
#include "tests/TestMachine.h"

namespace {

class Settings : public TestMachine {
 protected:
  void SetUp() override {
    drive::Load("Loding");
    drive::Frames(60);
    Player().SetNavalGuideStep(4);
    Player().SetIsClickTwoFight(true);
    for (int stage : {1001, 1002, 1003}) Player().AddPastStage(stage);
  }
  void TearDown() override {
    World::Reset();
    pictureQuality = {};
  }
  PlayerDataManage& Player() { return *PlayerDataManage::_instance; }

  // Tab 2 needs no tap, as the menu opens with it.
  void OpenMenu(int tab = 2) {
    drive::Load("MainUIScene");
    drive::Seconds(1);
    if (tab == 2) return;
    ASSERT_TRUE(drive::Tap("Tab" + std::to_string(tab)));
    drive::Seconds(1);
  }
  enum { kEnglish = 1, kGerman = 7 };
  void Choose(int language) {
    for (const std::string& key : {std::string("TopBar/Settings"), std::string("ChangeKey"), "Language" + std::to_string(language),
                                   std::string("LanguagePanel/Confirm"), std::string("SettingsBody/Close")}) {
      ASSERT_TRUE(drive::Tap(key)) << key;
      drive::Seconds(1);
    }
  }
  // The path goes in front of each text, so a mismatch names the object and equal words in
  // different places stay apart.
  static std::vector<std::string> AllWords() {
    std::vector<std::string> words;
    for (const Text* text : World::All<Text>()) words.push_back(text->object->Path() + ": " + text->Shown());
    return words;
  }
};

// Wherever the language changes, the menu reads as if it had been opened in that language.
TEST_F(Settings, ANewLanguageReachesEveryWordOnTheScreen) {
  for (int tab = 0; tab < 5; tab++) {
    OpenMenu(tab);
    const std::vector<std::string> before = AllWords();
    // Even tabs choose German and odd ones English, so from the second round on the language
    // differs from the one the round before left behind.
    Choose(tab % 2 ? kEnglish : kGerman);
    const std::vector<std::string> changed = AllWords();
    EXPECT_NE(changed, before);
    OpenMenu(tab);
    const std::vector<std::string> opened = AllWords();
    // Has to stop the test here, since the loop below uses one index for both lists.
    ASSERT_EQ(changed.size(), opened.size()) << "tab " << tab;
    for (size_t i = 0; i < opened.size(); i++) EXPECT_EQ(changed[i], opened[i]) << "tab " << tab;
  }
}

TEST_F(Settings, SwitchesWorkAtOnceAndAreRemembered) {
  OpenMenu();
  const auto musicIsHeard = [] {
    for (const AudioSource* source : World::All<AudioSource>())
      if (source->loop && source->volume > 0) return true;
    return false;
  };
  ASSERT_TRUE(musicIsHeard());
  for (const char* key : {"TopBar/Settings", "MusicSwitch", "EffectSwitch"}) {
    ASSERT_TRUE(drive::Tap(key));
    drive::Seconds(1);
  }
  EXPECT_FALSE(musicIsHeard());
  // EffectSwitch is judged by the picture's detail, not by sound: _sound_effect is still expected
  // to be on after the restart.
  EXPECT_LE(pictureQuality.detailLimit, 500);

  World::Reset();
  drive::Load("Loding");
  drive::Frames(60);
  EXPECT_FALSE(Player()._save_data._music);
  EXPECT_TRUE(Player()._save_data._sound_effect);
  OpenMenu();
  EXPECT_FALSE(musicIsHeard());
  EXPECT_LE(pictureQuality.detailLimit, 500);
}

// What went up on one day comes back on another device; a slot without a game says so.
TEST_F(Settings, TheCloudKeepsACopy) {
  OpenMenu();
  const auto ask = [](const char* way) {
    for (const char* key : {way, "CloudGo"}) {
      ASSERT_TRUE(drive::Tap(key));
      drive::Seconds(1);
    }
  };
  ASSERT_TRUE(drive::Tap("TopBar/Settings"));
  drive::Seconds(1);
  ASSERT_TRUE(drive::Tap("CloudKey"));
  drive::Seconds(1);
  // Nothing has been uploaded yet, so this download has to fail.
  ask("CloudChoices/Down");
  EXPECT_EQ(drive::TextAt("CloudText"), GetText("UI", "CloudFail"));
  Player().ChangeGold(4000, true, true);
  ask("CloudChoices/Up");
  EXPECT_EQ(drive::TextAt("CloudText"), GetText("UI", "CloudUpFinish"));
  // Takes the gold away again after the upload, so that only the copy can bring it back. The
  // expected 5000 are the 1000 from the start plus the 4000 that went up.
  Player().ChangeGold(-4000, true, true);
  OnlineDataManage::_instance->_save_data._device_id = "another";
  ask("CloudChoices/Down");
  EXPECT_EQ(drive::TextAt("CloudText"), GetText("UI", "CloudFinish"));
  EXPECT_EQ(Player().GetGoldNumber(), 5000);
  EXPECT_FALSE(drive::IsShown("CloudChoices"));
}

}  // namespace
