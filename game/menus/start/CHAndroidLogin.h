// The Chinese edition's login, on the title. Whoever logs in gets his account's copy of the game
// from the cloud before the start goes on.
#pragma once
#include <string>

#include "engine/object/Component.h"
#include "game/services/SdkHolder.h"

class CHAndroidLogin : public Component {
 public:
  static inline Ref<CHAndroidLogin> _instance;

  // set in the scene file
  Ref<SceneObject> Canvas_BG, WechatBt, QQBt, CommonLoginBt;
  FIELDS(Canvas_BG, WechatBt, QQBt, CommonLoginBt)
  OPERATIONS(CommonLogin, WeChatLogin, QQLogin)

  void Created() override { _instance = this; }
  void ShowLogin(bool bShow);  // with the agreement over it, until the player has accepted that
  void CommonLogin() { LogIn(kWeChat, SdkHolder::IsOpenGM()); }
  void WeChatLogin() { LogIn(kWeChat); }
  void QQLogin() { LogIn(kQQ); }

 private:
  static constexpr int kWeChat = 1, kQQ = 2;  // to the facade
  void LogIn(int platform, bool keepsGame = false);
  void TakeCopy(int code, const std::string& copy, bool keepsGame);
};
