// The popups of the cloud save: upload, download, and what came of it. After a download the player
// can only restart, and time stands still, so that nothing of the old game gets into the new one.
#pragma once
#include <optional>

#include "engine/time/Time.h"
#include "game/foundation/ui/UIBase.h"

class Text;

class CloudLoading : public UIBase {  // covers the menu while the cloud is asked
 public:
  static inline Ref<CloudLoading> _instence;
  void Created() override { _instence = this; }
};

// The popup of a battle. There it only tells that a cloud save was downloaded by itself.
class CloudPopStage : public UIBase {
 public:
  static inline Ref<CloudPopStage> _instence;  // this scene's, also where it is a CloudPop
  enum Notice {
    Choose = 1,
    Restored,
    NothingThere,
    Uploaded,
    NotUploaded,
    Owned  // nobody pays for what his other game has: he chooses between the two
  };

  // set in the scene file
  Ref<Text> des;
  Ref<SceneObject> choices, restartButton;  // up, down and close; what is left after a restore
  FIELDS(des, choices, restartButton)
  OPERATIONS(OnCloudUpButton, OnCloudDownButton, OnRestartButton)

  void Created() override { _instence = this; }
  void Started() override;
  // Closed: opens with the choice, whatever came of an earlier one. Open: tells the notice.
  virtual void OpenThisLayer(int notice);
  // Tells it in a closed popup too. A download is told again in every later scene: the game may
  // have been changing scenes when it came.
  static void ShowResult(Notice notice);

  virtual void OnCloudUpButton();
  virtual void OnCloudDownButton();
  void OnRestartButton();

  static inline bool isGameBack = false;  // downloaded: only a restart is left

 private:
  std::optional<Time::Pause> pause_;  // for good
};

// The popup of the menu: the player uploads or downloads, after a second question.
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
