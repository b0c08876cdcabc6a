/*
 * Runs four small cards on top of UIBase: a notice picked by number or given as text, a system
 * tip, the question whether to quit, and the word that progress was restored. The first two set
 * their words and open. The last two also stop the game's time, and QuitPop gives it back on
 * closing while DataRecoveryPop ends the game.
 */
#include "game/menus/Notices.h"

#include <utility>

#include "engine/platform/Build.h"
#include "engine/platform/Device.h"
#include "engine/platform/Machine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Joystick.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/foundation/facade/SdkId.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(ICloudPop, UIBase)
REGISTER(SystemTipsControl, UIBase)
REGISTER(QuitPop, UIBase)
REGISTER(DataRecoveryPop, UIBase)

void ICloudPop::OpenLayer_New_QRW(int code) {
  // A card that is already open keeps its words; the new request is dropped, not queued.
  if (thisLayer->IsOn()) return;
  switch (code) {
    case CloudBackup:
      OfferBackup();
      break;
    case NoNetwork:
      des->SetText("@exChangedNoNetwork");
      break;
    case TowerGiftTaken:
      des->SetText("@Text_DefendGetedButton");
      break;
    case SignedIn:
      des->SetText("已签到");
      break;
    case VipSpeed:
      des->SetText("@Text_VIPADDSpeed");
      break;
    case EpicLocked:
      des->SetText("@Text_HellChaTips");
      break;
    case TowerLocked:
      des->SetText("@Text_DefendTips");
      break;
    // A number without a case, such as 4, leaves the text as it was, and the card still opens.
    default:
      break;
  }
  OpenLayer();
}

// Chinese players have a group that hands out codes: closing the card copies its number.
void ICloudPop::OfferBackup() {
  const bool edition = SdkHolder::IsChiese(), joined = edition && SdkId::Channel == "mirelo";
  // Decided afresh at each offer, and read again by CloseLayer(). A player with Chinese as
  // language but outside the edition gets the invitation too, while the label of the button stays
  // as it is.
  copiesGroup_ = edition || PlayerDataManage::_instance->SysTemLanguageChange() == Chinese;
  if (!copiesGroup_) return des->SetText("@ICloudPop");
  const std::string invitation =
      "进群\"" + Build::Text("playersGroup") + "\"领兑换码，好礼送送送。";
  des->SetText((joined ? "" : invitation) + "温馨提示:设置界面可进行存档云备份");
  if (edition) OKdes->SetText(joined ? "确定" : "复制");
}

// The card is shared by all notices, so closing undoes what OfferBackup() changed: the flag is
// cleared as it is read, and the button gets its usual word back.
void ICloudPop::CloseLayer() {
  if (std::exchange(copiesGroup_, false)) CopyToClipboard(Build::Text("playersGroup"));
  OKdes->SetText("@comfirm");
  UIBase::CloseLayer();
}

void ICloudPop::Say(const std::string& text) {
  if (thisLayer->IsOn()) return;
  des->SetText(text);
  OpenLayer();
}

void SystemTipsControl::OpenSysTeamTip(int type) {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  OpenLayer();
  // Any other type opens the card with the text it already has.
  if (type == 1 || type == 2)
    content_tip_text->SetText("@SysTeamTipContent" + std::to_string(type));
}

void SystemTipsControl::CloseSysTeamTip() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  CloseLayer();
}

void QuitPop::Update() {
  // The channel's own exit dialog is asked first; ours opens only if that call returns false.
  if (ui::IsBackPressed() && !SdkHolder::ChannelExitGame() && !thisLayer->IsOn()) OpenLayer();
}

void QuitPop::OpenLayer() {
  UIBase::OpenLayer();
  // Remember the speed before it is stopped, so that a game running at 2 goes on at 2. The cancel
  // button stays locked until time stands still, 0.4 seconds later.
  localTimeScale = Time::scale;
  cancleButton->interactable = false;
  CallLaterReal(&QuitPop::TimeScaleZero, 0.4f);
}

void QuitPop::TimeScaleZero() {
  Time::scale = 0;
  cancleButton->interactable = true;
}

void QuitPop::CloseLayer() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(130));
  // Without this a stop still pending would freeze the game after the card has gone.
  CancelCalls(&QuitPop::TimeScaleZero);
  Time::scale = localTimeScale;
  UIBase::CloseLayer();
  cancleButton->interactable = false;
}

void QuitPop::QuitGame() { SdkHolder::ExitGame(); }

void DataRecoveryPop::OpenLayer() {
  UIBase::OpenLayer();
  // The old speed is not kept, because closing this card leaves the game.
  CallLater(&DataRecoveryPop::GameScale, 1.5f);
}

void DataRecoveryPop::CloseLayer() {
  UIBase::CloseLayer();
  SdkHolder::ExitGame();
}
