#include "game/menus/start/Privacyagreement.h"

#include <fmt/format.h>

#include "engine/platform/Build.h"
#include "engine/platform/Machine.h"
#include "engine/platform/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/profile/OnlineDataManage.h"
#include "game/services/SdkHolder.h"

REGISTER(Privacyagreement, UIBase)
REGISTER(PreventionAddictionSystem, UIBase)

namespace {
constexpr const char* kAccepted = "PrivacyKey";

bool EndsTheGame(int notice) {
  return notice == PreventionAddictionSystem::TimeIsUp ||
         notice == PreventionAddictionSystem::Night;
}

std::string WordsOf(int notice, float hours) {
  const std::string rules = "根据健康系统限制，";
  const std::string played =
      rules + "由于您是未成年玩家，非节假日仅能游戏1.5小时。您今天已经进行游戏";
  switch (notice) {
    case PreventionAddictionSystem::Break:
      return fmt::format("{}{:.2f}小时,请注意休息。", played, hours);
    case PreventionAddictionSystem::TimeIsUp:
      return played + "1.5小时，不能继续游戏，请注意休息。";
    case PreventionAddictionSystem::Night:
      return rules + "由于您是未成年玩家，每天22:00~次日8:00无法登录游戏，请注意休息。";
    case PreventionAddictionSystem::NoPurchases:
      return rules + "您暂时无法进行充值/购买行为，感谢您的理解。";
    case PreventionAddictionSystem::TooDear:
      return rules + "您本次充值/购买金额已达系统上限，请降低金额或选择更低价商品。";
    default:
      return rules + "您本月充值/购买金额已达系统上限，将无法继续，请于次月重试。";
  }
}
}  // namespace

// ----------------------------------------------------------------------------------- agreement
void Privacyagreement::showprivacyLayer() {
  if (Settings::Int(kAccepted) != 1) OpenLayer();
}

void Privacyagreement::EnterGame() {
  PlayBigClick();
  Settings::Set(kAccepted, 1);
  CloseLayer();
}

void Privacyagreement::ExitGameNoPrivacy() { SdkHolder::ExitGame(); }

void Privacyagreement::OnClickPrivacyURL(const std::string& link) {
  if (link == "privacy") OpenWebAddress(Build::Text("privacyPage"));
}

// -------------------------------------------------------------------------------------- minors
void PreventionAddictionSystem::ShowPreventionAddictionLayer(int type, float hours) {
  if (thisLayer->IsOn()) return;
  layerType = type;
  tipText->SetText(WordsOf(type, hours));
  tipBtText->SetText(EndsTheGame(type) ? "退出游戏" : "知道了");
  tipBtText->object->Parent()->Get<Image>()->SetSprite(EndsTheGame(type) ? "ui/button/red"
                                                                         : "ui/button/yellow");
  OpenLayer();
}

void PreventionAddictionSystem::OnclickBtn() {
  PlayClick();
  if (EndsTheGame(layerType)) return SdkHolder::ExitGame();
  if (layerType == Break) OnlineDataManage::_instance->bInGame = true;
  CloseLayer();
}
