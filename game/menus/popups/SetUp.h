// The settings: switches for music, sounds and effects, the language, the copy of the game in the
// cloud, and who made all this. Everything works at once and is remembered.
#pragma once
#include <vector>

#include "game/foundation/ui/UIBase.h"

class Button;
class Text;

class Switch : public Component {  // green with its knob at the right: on
 public:
  Ref<SceneObject> knob, yes, no;  // the words "on" and "off"
  FIELDS(knob, yes, no)
  void Show(bool on, float seconds = 0);
};

class SetUp : public UIBase {
 public:
  static inline Ref<SetUp> _instence;

  // set in the scene file
  Ref<Switch> music, sound, effect;
  Ref<SceneObject> settingLayer, laugeLayer;  // side by side: the rows and the languages
  Ref<Text> nowLanguage;
  std::vector<Ref<Button>> languageButtonList;  // in the order of ReadTextConfig::languages
  Ref<Text> likeUsDes;
  Ref<Button> commentButton, AppIDBt;
  Ref<SceneObject> followRow, BBSButton, exchangeRow;
  FIELDS(music, sound, effect, settingLayer, laugeLayer, nowLanguage, languageButtonList, likeUsDes,
         commentButton, AppIDBt, followRow, BBSButton, exchangeRow)
  OPERATIONS(OnCloseButton, OnMusicButton, OnSoundButton, OnEffectButton, OnChangeLaugeButton,
             OnSelctLanButton, OnReturnSetButton, OnCommentButton, OnFollowFBButton,
             OnFollowTWITTERButton, OnBBSButton, OnCloudButton, OnGameResetButton, OnAppIDBt,
             OnExchangeGiftButton, OnClickPrivacyPolicy)

  void Created() override;
  void Started() override;
  void OpenLayer() override;
  void CloseLayer() override;
  void OnCloseButton() { CloseLayer(); }
  static void OpenGMSetting();  // the developer panel, over the settings

  void OnMusicButton();
  void OnSoundButton();
  void OnEffectButton();

  void OnChangeLaugeButton();
  void OnSelctLanButton(int index);  // marks it; nothing changes before it is confirmed
  void OnReturnSetButton();

  void OnCommentButton();
  void OnFollowFBButton();
  void OnFollowTWITTERButton();
  void OnBBSButton();
  void OnCloudButton();
  void OnGameResetButton();
  void OnAppIDBt();
  void OnExchangeGiftButton();
  void OnClickPrivacyPolicy();

 private:
  void SetMusicSoundButton();
  void SetLanButtonColorAndText();
  void ShowEdition();
  void Slide(bool toLanguages, float delay = 0);
  int lanIndex = 0;
};
