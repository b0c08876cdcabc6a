// A copy of the game in the cloud: the player sends it up or brings it back, after a second
// question. Once a copy came back, the only way on is a restart.
#pragma once
#include "game/foundation/ui/UIBase.h"

class Text;

class CloudLoading : public UIBase {  // covers the screen while the cloud is asked
 public:
  static inline Ref<CloudLoading> _instence;
  void Created() override { _instence = this; }
};

class CloudPop : public UIBase {
 public:
  static inline Ref<CloudPop> _instence;
  enum Notice { Choose = 1, Restored, NothingThere, Uploaded, NotUploaded };

  // set in the scene file
  Ref<Text> des, CloudConfirmText2;
  Ref<SceneObject> choices, restartButton;  // up, down and close; what is left after a restore
  Ref<SceneObject> CloudTwoPanel;           // the second question
  FIELDS(des, CloudConfirmText2, choices, restartButton, CloudTwoPanel)
  OPERATIONS(OnCloudUpButton, OnCloudDownButton, OnRestartButton, buttonCloudConfirm2_F,
             buttonCloudCancel2_F)

  void Created() override { _instence = this; }
  void OpenThisLayer(int notice);  // the first call only opens; in the open card it is news
  static void ShowResult(Notice notice);

  void OnCloudUpButton();
  void OnCloudDownButton();
  void OnRestartButton();
  void buttonCloudConfirm2_F();
  void buttonCloudCancel2_F();

 private:
  enum Way { None, Up, Down };
  void Ask(Way way, const char* question);
  Way CurChooseType = None;
};
