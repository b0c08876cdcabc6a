// The start: the studio's name, then the title while the server is asked for news, then the menu. A
// newcomer goes straight into the first battle, and the title stays until that is ready. Nothing
// but the end of the studio's clip starts the game.
#pragma once
#include "engine/object/Component.h"

class Image;
class Text;

class LoadingScene : public Component {
 public:
  static inline Ref<LoadingScene> _instance;

  // set in the scene file
  Ref<SceneObject> UpdateVersionUI;  // the Chinese edition is too old to play
  Ref<Text> banben;                  // the version
  Ref<Image> logoChina, logoOther, logoTolvar, logoKernyx, logoMirelo;  // one of them shows
  Ref<SceneObject> LogoKaiping;  // the splash of one channel, before all others
  Ref<Image> bar;                // how much of the start is over
  Ref<Text> tip;                 // of the loading screen, which the title covers
  FIELDS(UpdateVersionUI, banben, logoChina, logoOther, logoTolvar, logoKernyx, logoMirelo,
         LogoKaiping, bar, tip)
  OPERATIONS(OpenMainScence, Leave)

  void Created() override;
  void Started() override;
  void PlayVRAXLogo();
  void OpenMainScence();  // when the studio's name has gone
  void CheckGamerVersion();
  void TakeVersionReply(int code, const std::string& update);
  static void GetHttpReuest();  // for news and offers
  static void AskForOffers();
  void RequestData();
  void PrepareMusic();
  void BackRequestResult(const std::string& text);  // a profile from the cloud
  void LoadScence();
  bool IsAsking() const;  // who plays, or for an update: it goes on when the player has answered
  void LetIn();           // what it covers is ready
  void Leave();           // it has gone

 private:
  void UseProfile();
  void CoverLoading();
  void PlayOn();
  Image* LogoOfThisBuild() const;
  void ShowLogo();
  Routine ShowStudio();
  Routine ShowTitle();
  Routine ReadMonsterTexts();
  Routine WiatLoadScence();
  bool is_turn = false;  // the next scene is on its way: too late for the cloud
};
