#include "game/profile/ResetData.h"

#include <fmt/format.h>

#include <utility>

#include "engine/ui/Sight.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/menus/tutorial/MainLine.h"
#include "game/profile/OnlineDataManage.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/PurchaseLedger.h"
#include "game/rewards/Reward.h"
#include "game/services/ADLoading.h"
#include "game/services/SdkHolder.h"
#include "game/store/shop/ShopControler.h"
#include "game/store/vip/VipControlor.h"

REGISTER(ResetData, Component)

namespace {
std::string NameOfLasting(const Reward& good) {
  if (good.kind == RewardKind::Vip) return "VIP";
  if (good.kind == RewardKind::NoAds) return GetText("UI", "ThisGiftTitleText");
  return GetText("角色名", fmt::format("角色{}名称", good.id)) + GetText("UI", "ResetGift");
}

std::string Told(const ResetPlayerData& purchases) {
  std::string text = GetText("UI", "textRestDesc");
  int number = 0;
  const auto add = [&](const std::string& what) {
    text += fmt::format("\n{}.{} {}", ++number, GetText("UI", "GetBack"), what);
  };
  for (const Reward& good : ledger::LastingIn(purchases)) add(NameOfLasting(good));
  if (const int64_t gems = ledger::GemsOf(purchases); gems > 0)
    add(fmt::format("{} x{}", GetText("UI", "Gems"), gems));
  return text;
}
}  // namespace

void ResetData::GetBackResetData() {
  if (!ledger::GiveBack() || !VipControlor::_instance) return;  // nothing is sold outside the menu
  VipControlor::_instance->SetInformButtonData();
  ShopControler::_instence->TakeOffWhatCameOtherwise();
}

void ResetData::Started() {
  if (PlayerDataManage::_instance->NavalGuideStep() >= MainLine::OnYourOwn) GetBackResetData();
}

void ResetData::OpenResetWindows() {
  textRestDesc->SetText(Told(ledger::FindPurchases()));
  SelfPanel->Show(true);
}

void ResetData::OnClickButtonReset() {
  PlayBigClick();
  Panel2Times->Show(true);
  ui::Replaces(*Panel2Times->FindDeep("ResetGo"));
}

void ResetData::OnClickButtonCancel() {
  PlayBigClick();
  SelfPanel->Show(false);
}

void ResetData::OnClickButtonCancel2() {
  PlayBigClick();
  Panel2Times->Show(false);
}

void ResetData::OnClickButtonConfirm2() {
  if (std::exchange(hasBegunAnew_, true)) return;  // the new game has nothing to be written down
  ledger::Owe(ledger::FindPurchases());
  OnlineDataManage::StartOver();
  if (ADLoading::_instance) ADLoading::_instance->OpenADLoading(ADLoading::Purchase);
  CallLaterReal(&ResetData::RestartGame, 2.5f);
}

void ResetData::RestartGame() { SdkHolder::ExitGame(); }
