// The start: the studio's name, then the title while the server is asked for news, then the menu. A
// newcomer goes straight into the first battle.
#pragma once
#include "engine/object/Component.h"

class Text;

class LoadingScene : public Component {
 public:
  static inline Ref<LoadingScene> _instance;

  // set in the scene file
  Ref<SceneObject> LogoKaiping;  // the splash of one channel, before all others
  Ref<Text> banben;              // the version
  FIELDS(LogoKaiping, banben)
  OPERATIONS(OpenMainScence)

  static inline bool waits = true;  // tests and measurements do without

  void Created() override;
  void PlayVRAXLogo();
  void OpenMainScence();  // when the studio's name has gone
  void RequestData();
  void BackRequestResult(const std::string& text);  // a profile from the cloud

 private:
  void CheckGamerVersion();
  void GetHttpReuest();
  Routine WiatLoadScence();
  void LoadScence();
  bool is_turn = false;  // the next scene is on its way: too late for the cloud
};
