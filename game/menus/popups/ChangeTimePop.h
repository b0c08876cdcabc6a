// A sentence from the services outside, chosen by its number, and OK: logins and updates that
// failed, purchases that were given back, what a gift code has brought.
#pragma once
#include "game/foundation/ui/UIBase.h"

class Text;

class ChangeTimePop : public UIBase {
 public:
  static inline Ref<ChangeTimePop> _instence;
  enum Notice {
    NoNetwork = 2,
    LoginFailed = 4,
    CopyFailed = 5,
    TooManyDevices = 6,  // there is no way on from this one
    UpdateFailed = 7,
    NoUpdate = 8,
    VipBack = 9,
    PurchaseBack = 10,
    NoRoomForUpdate = 11,
    ForgedUpdate = 12,
    NewEpicGoods = 13,  // 13 to 15: by a gift code
    NewSurvival = 14,
    NewDay = 15
  };
  Ref<Text> des;
  Ref<SceneObject> closeButton;
  FIELDS(des, closeButton)

  void Created() override { _instence = this; }
  void Update() override;
  void OpenLayer_New(int code);     // now, or not at all: another one may be open
  static void Tell(Notice notice);  // once the menu is quiet, this one or the next
  void CloseLayer() override;
};

// The notice that games in China begin with. It fades with the picture that it stands on.
class GameInfo : public Component {
 public:
  static bool IsDue();  // in this edition and channel
  void Started() override;
  void Update() override;

 private:
  Ref<Text> text;
};
