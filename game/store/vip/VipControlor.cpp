/*
 * Runs the VIP button, the popup that sells VIP and the popup that gives it back.
 * SetInformButtonData chooses between the two buttons by whether VIP waits to be taken back. A
 * purchase goes from BuyButton through Buy to Bought, which grants VIP, closes the popup and sends
 * the crown and what was banked flying. VipBackPop grants it without a payment, in two steps:
 * opening settles the gold, and closing lets it fly. Both send the crown to VipControlor::Home.
 */
#include "game/store/vip/VipControlor.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/LayerControler.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/ResetData.h"
#include "game/rewards/ExpParticControler.h"
#include "game/rewards/GetGoldDimondsControler.h"
#include "game/rewards/Reward.h"
#include "game/stagemap/MapControl.h"
#include "game/store/BackGift.h"
#include "game/store/GiftOffers.h"
#include "game/store/Purchase.h"
#include "game/store/vip/VipFlights.h"

REGISTER(VipControlor, UIBase)
REGISTER(VipBackPop, UIBase)

namespace {
constexpr float kOpensAfter = 0.5f;
constexpr int kPicturedChest = 4003;  // the others do not count

PlayerConfig& Config() { return *PlayerConfig::_instance; }

void FlyBankedGold(SceneObject* from, int64_t gold) {
  if (gold > 0) GetGoldDimondsControler::_instence->GetGold(from, gold);
}
}  // namespace

void VipControlor::Started() {
  vipButton->clicked.Add(this, &VipControlor::OpenLayer);
  vipBackButton->clicked.Add(this, [](SceneObject*) {
    PlayBigClick();
    VipBackPop::_instance->OpenLayer();
  });
  ReadTextConfig::languageChanged.Add(this, &VipControlor::SetData);
  SetInformButtonData();
}

// -------------------------------------------------------------------------- the button of the page
void VipControlor::NeedOpen() {
  // Entering the page twice within the half second leaves one pending call, not two, and the wait
  // starts anew.
  CancelCalls(&VipControlor::OpenByItself);
  CallLater(&VipControlor::OpenByItself, kOpensAfter);
}

void VipControlor::OpenByItself() {
  // Asked after the delay and not in NeedOpen, as things may have changed meanwhile. A single
  // passed stage is not enough; it takes two.
  if (PassedStages().Count() <= 1 || Config().IsOpenVipLayer() || Player().IsVIP() ||
      BackGift::GetVipBack())
    return;
  if (LayerControler::_instence->lastButtonIndex != LayerControler::Information) return;
  if (!MapControl::_instance->IsQuiet()) return;  // the next visit will do
  ResetData::GetBackResetData();                  // VIP may be what he had before he started over
  // Asked a second time, because the call above can have made him VIP.
  if (!Player().IsVIP()) OpenLayer();
}

void VipControlor::SetInformButtonData() {
  const bool isBack = BackGift::GetVipBack(), isVip = Player().IsVIP();
  shopOffer->Show(!isBack && !isVip);
  vipButton->object->Show(!isBack);
  vipBackButton->object->Show(isBack);
  if (isBack && thisLayer->IsOn()) CloseLayer();  // nobody pays twice
  // What follows dresses vipButton, which is hidden in this case.
  if (isBack) return;
  vipButton->Get<Image>()->SetSprite(isVip ? "ui/button/yellow" : "ui/button/purple");
  vipButtonPartic->Show(isVip);
  Breathe(vipButton->object, !isVip && !Config().IsOpenVipLayer());  // a first look today
}

SceneObject* VipControlor::Home() const {
  const LayerControler& menu = *LayerControler::_instence;
  return menu.lastButtonIndex == LayerControler::Information
             ? vipButton->object
             : menu._buttonIcon[LayerControler::Information]->object;
}

// ----------------------------------------------------------------------------------- the popup
void VipControlor::OpenLayer() {
  PlayBigClick();
  UIBase::OpenLayer();
  SetData();
  // Must come before SetInformButtonData, which reads it to end the button's breathing.
  Config().SetIsOpenVipLayer(true);
  SetInformButtonData();
}

void VipControlor::CloseLayer() {
  PlayBigClick();
  UIBase::CloseLayer();
}

void VipControlor::SetData() {
  const bool isVip = Player().IsVIP();
  GetText();
  buyButton->interactable = !isVip;
  levelObj->Show(!isVip);
  deGoldeNumber->SetText("+" + AmountText(Config().GetGoldByVIP()));
  deExpNumber->SetText("+" + AmountText(Config().GetExpByVIP()));
  deMedalNumebr->SetText("+" + AmountText(Config().GetMilitaryExploitsByVIP()));
  ShowLevelRewards();
}

void VipControlor::ShowLevelRewards() {
  // Kinds missing from the list must read 0, also after an earlier fill.
  for (const Ref<Text>& number : levelNumbers) number->SetText("0");
  int chests = 0;
  for (const DataStruct::RewardData& reward : Player().GetOpenVIPReward()) {
    const bool isChest = FromLevel(reward).kind == RewardKind::Chest;
    if (isChest && reward._number != kPicturedChest) continue;
    // _type counts from 1, so type 2 writes levelNumbers[1], and a type outside the row is passed
    // over. Chests show how many there are: two entries of 4003 and one of another number give 2.
    // Other kinds show the entry's own number, and a later entry of the same type replaces an
    // earlier one.
    if (reward._type >= 1 && reward._type <= std::ssize(levelNumbers))
      levelNumbers[reward._type - 1]->SetText(AmountText(isChest ? ++chests : reward._number));
  }
}

void VipControlor::GetText() {
  const auto write = [](Text& text, const char* key) {
    text.SetText(ChangeDesColor(::GetText("UI", key)));
  };
  write(*layerDes, "VipPopDes");
  write(*addGoldnumberDes, "VipPopAddGold");
  write(*addMedalDes, "VipPopAddMedal");
  write(*addExpDes, "VipPopAddExp");
  const bool isVip = Player().IsVIP();
  deDes->SetText(isVip ? "@VipPopDeDesBuyYes" : "@VipPopDeDesBuyNo");
  buyButtonText->SetText(isVip ? ::GetText("UI", "Alreadypurchased")
                               : ::GetText("UI", "BUG") + "   " + PriceText(kVipProduct));
}

std::string VipControlor::ChangeDesColor(const std::string& text) {
  std::string colored;
  // "Get *5* more" falls into the pieces "Get ", "5" and " more"; the stars are dropped and only
  // piece 1 is coloured. With a single star the colour runs to the end of the text.
  for (size_t piece = 0, from = 0; from <= text.size(); piece++) {
    // After the last star find gives npos, which min turns into the size; from then becomes size +
    // 1 and ends the loop. A text that ends in a star still gets a last, empty piece, since substr
    // may start at the size.
    const size_t to = std::min(text.find('*', from), text.size());
    const std::string words = text.substr(from, to - from);
    colored += piece == 1 ? ToolControler::TextColor("F6BD4C", words) : words;
    from = to + 1;
  }
  return colored;
}

// --------------------------------------------------------------------------------------- buying
void VipControlor::BuyButton() {
  PlayBigClick();
  ResetData::GetBackResetData();
  // SetData redraws the popup with the button off and marked as purchased.
  if (Player().IsVIP()) return SetData();  // nobody pays twice
  Buy(this, kVipProduct, [this] { Bought(); });
}

void VipControlor::Bought() {
  // Has to be read before Grant, or a new VIP would look like an old one and see only the crown
  // fly.
  const bool isNew = !Player().IsVIP();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  Grant({RewardKind::Vip});
  CloseLayer();
  VipImageMove::_instance->VipImagePoint(vipIcon, Home());
  if (!isNew) return;
  FlyBankedGold(goldIcon, Config().GetGoldByVIP());
  if (Config().GetExpByVIP() > 0)
    ExpParticControler::_instence->ShowExpParticByPos(
        expIcon, LayerControler::_instence->levelButton->object,
        [] { LayerControler::_instence->SetLevelAndPro(); });
  if (Config().GetMilitaryExploitsByVIP() > 0)
    GetGoldDimondsControler::_instence->GetMedal(medalIcon);
  flowerParitic->Show(true);
}

// ---------------------------------------------------------------------------------- handed back
void VipBackPop::OpenLayer() {
  if (!BackGift::GetVipBack()) return;  // a second tap
  UIBase::OpenLayer();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  particle->Show(true);
  // Clearing the mark is what lets the check above turn a second tap away.
  BackGift::SetVipBack(0);
  // Settled before Grant, since afterwards IsVIP could not tell a new VIP from an old one. Who had
  // it already gets 0, and FlyBankedGold then sends nothing.
  gold_ = Player().IsVIP() ? 0 : Config().GetGoldByVIP();
  Grant({RewardKind::Vip});
}

void VipBackPop::CloseLayer() {
  // The particles double as the mark of being open: OpenLayer shows them, and the first close
  // hides them.
  if (!particle->IsOn()) return;  // a second tap
  UIBase::CloseLayer();
  particle->Show(false);
  VipImageMove::_instance->VipImagePoint(thisLayer, VipControlor::_instance->Home());
  // The exchange leaves 0 behind, so the same gold cannot fly twice.
  FlyBankedGold(thisLayer, std::exchange(gold_, 0));
}
