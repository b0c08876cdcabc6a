// The epic challenge in the menu: its button beside the map, and a page of its own with the
// difficulty, the plays that are left and the medal shop. After a run the menu opens on this page.
#pragma once
#include "game/foundation/ui/UIBase.h"

class Button;
class Image;
class Text;

class ChallengeLayer : public UIBase {
 public:
  static inline Ref<ChallengeLayer> _instence;

  // set in the scene file
  Ref<SceneObject> mainSceneObj;          // the button beside the map
  Ref<Image> difficulty, nextDifficulty;  // the second one stamps itself over the first
  Ref<SceneObject> endlessImage;          // in their place
  Ref<Button> fightButton, adButton;
  Ref<Text> fightText, RefreshTime;  // RefreshTime: until the next play
  Ref<SceneObject> closeButton;
  FIELDS(mainSceneObj, difficulty, nextDifficulty, endlessImage, fightButton, adButton, fightText,
         RefreshTime, closeButton)
  OPERATIONS(OnFightButton, ADShow, OnRankingButton, LevelUpEvent)

  void Created() override { _instence = this; }
  void Started() override;

  // Beside the map
  void MainLayerShow();  // exactly when the mode is open
  void LockMainIcon(bool locked);
  Image& ShowMainIcon();   // where the newly found mode flies
  void OpenChllengePop();  // who never dug the challenge up is given it after twenty streets

  // The page
  void OpenLayer() override;
  void CloseLayer() override;
  void SetData(bool levelUp = false);
  void OnFightButton();
  void ADShow();  // one more play a day
  void OnRankingButton();

 private:
  void InvokeOpen() { UIBase::OpenLayer(); }
  void InvokeClose();
  void ComeBack();
  void Enter(bool levelUp);
  void ShowCloseButton();
  void ShowDifficulty(bool levelUp);
  void ShowPlays();
  void UpLevel();
  void LevelUpEvent();

  float closeRest_ = 0;     // y of the close button
  bool isLeaving_ = false;  // for a run
};
