#include "game/menus/start/CHAndroidLogin.h"

#include <algorithm>
#include <array>

#include "engine/platform/Settings.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/menus/popups/ChangeTimePop.h"
#include "game/menus/start/LoadingScene.h"
#include "game/menus/start/Privacyagreement.h"
#include "game/profile/OnlineDataManage.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/ADLoading.h"
#include "game/services/SdkId.h"

REGISTER(CHAndroidLogin, Component)

namespace {
void TellFailure(ChangeTimePop::Notice notice) {
  ADLoading::_instance->CloseADLoading();
  ChangeTimePop::_instence->OpenLayer_New(notice);
}
}  // namespace

void CHAndroidLogin::ShowLogin(bool bShow) {
  constexpr std::array withAccounts{"Toutiao", "_default_", "Taptap",  "Hykb",
                                    "ysdk",    "mj",        "kuaishou"};
  const bool hasAccounts = std::ranges::count(withAccounts, SdkId::Channel) > 0;
  SdkHolder::LogEvent(SdkEventName::InLoginUI);
  Privacyagreement::_instance->showprivacyLayer();
  Canvas_BG->Show(bShow);
  WechatBt->Show(bShow && hasAccounts);
  QQBt->Show(bShow && hasAccounts);
  CommonLoginBt->Show(bShow && !hasAccounts);
}

void CHAndroidLogin::LogIn(int platform, bool keepsGame) {
  PlayBigClick();
  ADLoading::_instance->OpenADLoading(ADLoading::Connecting);
  SdkHolder::ALogin(
      platform, {this, [this, keepsGame](int code, const std::string& account) {
                   if (code != 1) {
                     SdkHolder::LogEvent(SdkEventName::LoginFailed);
                     return TellFailure(ChangeTimePop::LoginFailed);
                   }
                   SdkHolder::LogEvent(SdkEventName::LoginOK);
                   PlayerDataManage::_instance->AppID = account;
                   SdkHolder::LoadFromCloud({this, [=, this](int answer, const std::string& copy) {
                                               TakeCopy(answer, copy, keepsGame);
                                             }});
                 }});
}

void CHAndroidLogin::TakeCopy(int code, const std::string& copy, bool keepsGame) {
  if (code != 1) return TellFailure(ChangeTimePop::CopyFailed);
  ADLoading::_instance->CloseADLoading();
  ShowLogin(false);
  OnlineDataManage& saves = *OnlineDataManage::_instance;
  if (!keepsGame) saves.EnterAccount(PlayerDataManage::_instance->AppID);
  if (OnlineDataManage::IsCopy(copy)) saves.LoadOnlineData(copy);
  saves._save_data.UserID = Player().AppID;  // a game that was kept, too
  Settings::Set("account", Player().AppID);  // else a lost record would make it anybody's
  LoadingScene::_instance->RequestData();
}
