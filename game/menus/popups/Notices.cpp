#include "game/menus/popups/Notices.h"

#include <map>

#include "engine/platform/Build.h"
#include "engine/platform/Controls.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Joystick.h"
#include "engine/ui/Text.h"
#include "game/battle/StageDataManage.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/menus/popups/Compolent.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/SdkHolder.h"
#include "game/services/SdkId.h"
#include "game/services/ServiceCards.h"

REGISTER(ICloudPop, UIBase)
REGISTER(SystemTipsControl, UIBase)
REGISTER(QuitPop, UIBase)
REGISTER(DataRecoveryPop, UIBase)
REGISTER(DownDifficulePop, UIBase)

namespace {
constexpr float kQuitStopsTimeAfter = 0.4f, kRecoveryStopsTimeAfter = 1.5f;

const std::map<int, std::string> kNotices = {{ICloudPop::NoNetwork, "@exChangedNoNetwork"},
                                             {ICloudPop::TowerGiftTaken, "@Text_DefendGetedButton"},
                                             {ICloudPop::SignedIn, "已签到"},
                                             {ICloudPop::VipSpeed, "@Text_VIPADDSpeed"},
                                             {ICloudPop::HardLocked, "@Text_HellChaTips"},
                                             {ICloudPop::TowerLocked, "@Text_DefendTips"}};

// Chinese players have a chat group that hands out codes.
bool HasPlayersGroup() {
  return SdkHolder::IsChiese() || Player().SysTemLanguageChange() == Chinese;
}

}  // namespace

// -------------------------------------------------------------------------------------- notice
void ICloudPop::OpenLayer_New_QRW(int code) {
  inputCode = code;
  if (thisLayer->IsOn()) return;
  if (code == CloudBackup) OfferBackup();
  if (kNotices.contains(code)) Write(kNotices.at(code));
  OpenLayer();
  if (code == VipSpeed && StageDataManage::_instance) pause_.emplace();
}

void ICloudPop::Write(const std::string& message, const std::string& key) {
  des->SetText(message);
  OKdes->SetText(key);
}

void ICloudPop::OfferBackup() {
  if (!HasPlayersGroup()) return Write("@ICloudPop");
  const std::string hint = "温馨提示:设置界面可进行存档云备份";
  const std::string invitation =
      "进群\"" + Build::Text("playersGroup") + "\"领兑换码，好礼送送送。" + hint;
  if (!SdkHolder::IsChiese()) return Write(invitation);
  if (SdkId::Channel == "mirelo") return Write(hint, "确定");
  Write(invitation, "复制");
}

void ICloudPop::CloseLayer() {
  if (inputCode == CloudBackup && HasPlayersGroup()) CopyToClipboard(Build::Text("playersGroup"));
  if (!thisLayer->IsOn()) return;
  PlayClick();
  UIBase::CloseLayer();
  pause_.reset();
}

// ----------------------------------------------------------------------------------------- tip
void SystemTipsControl::OpenSysTeamTip(int type) {
  PlayClick();
  OpenLayer();
  if (type == NewVersion || type == EffectsOff)
    content_tip_text->SetText("@SysTeamTipContent" + std::to_string(type));
}

void SystemTipsControl::CloseSysTeamTip() {
  PlayClick();
  CloseLayer();
}

// ---------------------------------------------------------------------------------------- quit
void QuitPop::Update() {
  if (!ui::IsBackPressed() || SdkHolder::ChannelExitGame() || IsAskedByService()) return;
  if (!thisLayer->IsOn()) OpenLayer();
}

void QuitPop::OpenLayer() {
  UIBase::OpenLayer();
  closeButton->interactable = true;
  cancleButton->interactable = false;
  CallLaterReal(&QuitPop::TimeScaleZero, kQuitStopsTimeAfter);
}

void QuitPop::TimeScaleZero() {
  cancleButton->interactable = true;
  pause_.emplace();
}

void QuitPop::CloseLayer() {
  PlayBigClick();
  CancelCalls(&QuitPop::TimeScaleZero);
  pause_.reset();
  UIBase::CloseLayer();
  closeButton->interactable = cancleButton->interactable = false;
}

void QuitPop::QuitGame() { SdkHolder::ExitGame(); }

// ------------------------------------------------------------------------------------ recovery
void DataRecoveryPop::Update() {
  if (ui::IsKeyPressed(Key::Up) && SdkHolder::IsOpenGM()) OpenLayer();
}

void DataRecoveryPop::OpenLayer() {
  UIBase::OpenLayer();
  CallLater(&DataRecoveryPop::GameScale, kRecoveryStopsTimeAfter);
}

void DataRecoveryPop::CloseLayer() {
  UIBase::CloseLayer();
  SdkHolder::ExitGame();
  Debug("DataRecoveryPop", "游戏退出");
}

// -------------------------------------------------------------------------------------- advice
void DownDifficulePop::CloseLayer() {
  PlayClick();
  UIBase::CloseLayer();
  Compolent::_instance->OpenLayer();
}

void DownDifficulePop::DontShowButton() {
  CloseLayer();
  Player().SetDownDifficult(true);
}
