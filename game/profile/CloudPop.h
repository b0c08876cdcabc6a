// What the player sees of the copy of his game in the cloud. Once it came back, the only way on is
// a restart: until then the old game stands still, so that nothing of it gets into the new one.
#pragma once
#include "game/foundation/ui/UIBase.h"

class Text;

class CloudLoading : public UIBase {  // covers the menu while the cloud is asked
 public:
  static inline Ref<CloudLoading> _instence;
  void Created() override { _instence = this; }
};

// The card of a battle: there a copy comes only by itself.
class CloudPopStage : public UIBase {
 public:
  static inline Ref<CloudPopStage> _instence;  // this scene's, also where it is a CloudPop
  enum Notice { Choose = 1, Restored, NothingThere, Uploaded, NotUploaded };

  // set in the scene file
  Ref<Text> des;
  Ref<SceneObject> choices, restartButton;  // up, down and close; what is left after a restore
  FIELDS(des, choices, restartButton)
  OPERATIONS(OnCloudUpButton, OnCloudDownButton, OnRestartButton)

  void Created() override { _instence = this; }
  void Started() override;
  void Update() override;
  bool GoesOnInPause() const override { return true; }
  virtual void OpenThisLayer(int notice);  // the first call only opens; in the open card it is news
  // In a closed card too. That the game came back is said again in every scene: the old one could
  // have been on its way to the next when the copy came.
  static void ShowResult(Notice notice);

  virtual void OnCloudUpButton();
  virtual void OnCloudDownButton();
  void OnRestartButton();

  static inline bool isGameBack = false;
};

// The card of the menu: the player sends a copy up or brings it back, after a second question.
class CloudPop : public CloudPopStage {
 public:
  // set in the scene file
  Ref<Text> CloudConfirmText2;
  Ref<SceneObject> CloudTwoPanel;  // the second question
  FIELDS(CloudConfirmText2, CloudTwoPanel)
  OPERATIONS(buttonCloudConfirm2_F, buttonCloudCancel2_F)

  void OpenThisLayer(int notice) override;
  void OnCloudUpButton() override;
  void OnCloudDownButton() override;
  void buttonCloudConfirm2_F();
  void buttonCloudCancel2_F();

 private:
  enum Way { None, Up, Down };
  void Ask(Way way, const char* question);
  Way CurChooseType = None;
};
