// Cards with a few words and a button or two. Their fixed words stand in the scene file.
#pragma once
#include "game/foundation/UIBase.h"

class Button;
class Text;

// One sentence, chosen by its number, and OK.
class ICloudPop : public UIBase {
 public:
  static inline Ref<ICloudPop> _instence;
  enum Notice {
    CloudBackup = 0,
    NoNetwork = 1,
    TowerGiftTaken = 2,
    SignedIn = 3,
    VipSpeed = 5,
    EpicLocked = 6,
    TowerLocked = 7
  };
  Ref<Text> des, OKdes;
  FIELDS(des, OKdes)

  void Created() override { _instence = this; }
  void OpenLayer_New_QRW(int code);
  void Say(const std::string& text);  // anything else
  void CloseLayer() override;

 private:
  void OfferBackup();
  bool copiesGroup_ = false;
};

class SystemTipsControl : public UIBase {
 public:
  static inline Ref<SystemTipsControl> _instance;
  Ref<Text> content_tip_text;
  FIELDS(content_tip_text)
  OPERATIONS(CloseSysTeamTip)

  void Created() override { _instance = this; }
  void OpenSysTeamTip(int type);  // 1 or 2: which tip
  void CloseSysTeamTip();
};

// The back key asks whether to leave. The game stands still meanwhile.
class QuitPop : public UIBase {
 public:
  Ref<Button> cancleButton;
  FIELDS(cancleButton)
  OPERATIONS(QuitGame)

  void Update() override;
  bool GoesOnInPause() const override { return true; }
  void OpenLayer() override;
  void CloseLayer() override;
  void QuitGame();

 private:
  void TimeScaleZero();
  float localTimeScale = 1;
};

// Progress was found damaged and put back; the game must start again.
class DataRecoveryPop : public UIBase {
 public:
  static inline Ref<DataRecoveryPop> _instence;

  void Created() override { _instence = this; }
  void OpenLayer() override;
  void CloseLayer() override;  // ends the game
  void GameScale() { Time::scale = 0; }
};
