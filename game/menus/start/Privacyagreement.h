// What the Chinese edition must ask or tell a player: whether he accepts how we keep his data, and
// how long those may play who are not of age.
#pragma once
#include <string>

#include "game/foundation/ui/UIBase.h"

class Text;

// Once accepted it never comes again.
class Privacyagreement : public UIBase {
 public:
  static inline Ref<Privacyagreement> _instance;
  OPERATIONS(EnterGame, ExitGameNoPrivacy, OpenPolicy)

  void Created() override { _instance = this; }
  void showprivacyLayer();
  void EnterGame();
  void ExitGameNoPrivacy();
  void OnClickPrivacyURL(const std::string& link);
  void OpenPolicy() { OnClickPrivacyURL("privacy"); }
};

// One notice at a time; from some the only way on is out of the game.
class PreventionAddictionSystem : public UIBase {
 public:
  static inline Ref<PreventionAddictionSystem> _instance;
  enum Notice { Break, TimeIsUp, Night, NoPurchases, TooDear, MonthIsSpent };
  Ref<Text> tipText, tipBtText;
  FIELDS(tipText, tipBtText)
  OPERATIONS(OnclickBtn)

  void Created() override { _instance = this; }
  void ShowPreventionAddictionLayer(int type, float hours);
  void OnclickBtn();

 private:
  int layerType = Break;
};
