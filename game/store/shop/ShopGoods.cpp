/*
 * Fills the shelves of gem packs and of goods for gems, and sells from them. GemsUnit finds its
 * pack by its number of gems and pays out only in the callback given to Buy, while ExchangeUnit
 * settles at once against the player's gems. ShopControler calls SetData on both when it writes
 * its texts, so prices are written again after a change of language.
 */
#include "game/store/shop/ShopGoods.h"

#include <fmt/format.h>

#include "engine/content/Words.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/ui/Refusal.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/OfferOccasion.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/SdkHolder.h"
#include "game/store/GiftOffers.h"
#include "game/store/Purchase.h"
#include "game/store/ScoreManager.h"

REGISTER(GemsUnit, Component)
REGISTER(ExchangeUnit, Component)
WORDS(ExchangeUnit, kind, "none gold gems shovels medals guides")

namespace {
constexpr float kNoticeRest = -55, kNoticeTop = -20;
}  // namespace

void GemsUnit::SetData() {
  numberText->SetText(std::to_string(dimondsNumber));
  // Without a matching pack the price text keeps what it had.
  if (const GiftOffer* pack = FindGemPack(dimondsNumber))
    moneyText->SetText(PriceText(pack->product));
}

void GemsUnit::OnDimondsButton() {
  PlayBigClick();
  const GiftOffer* pack = FindGemPack(dimondsNumber);
  if (!pack) return;
  SdkHolder::LogEvent(SdkEventName::Buy_Diamond_Touch);
  SdkHolder::LogEvent(fmt::format("Buy_Diamond_{}_Touch", pack->gems));
  // The callback holds pack by pointer, so the offer must stay in place until the purchase is
  // done.
  Buy(this, pack->product, [this, pack] {
    UIDatamManager::RewardAnimMove(icon->object, {RewardKind::Gems, 0, pack->gems});
    ScoreManager::_instance->AddMaxScoreByDiamond(pack->gems);
    SdkHolder::LogEvent(SdkEventName::Buy_Diamond_Complete);
    SdkHolder::LogEvent(fmt::format("Buy_Diamond_{}_Complete", pack->gems));
  });
}

void ExchangeUnit::SetData() {
  numberText->SetText(AmountText(number));
  dimondsNumberText->SetText(AmountText(dimondsNumber));
}

void ExchangeUnit::OnBuyButton() {
  PlayBigClick();
  // Having exactly the price is enough: at a price of 10, a player with 10 gems buys, and one with
  // 9 gets the notice and loses nothing.
  if (Player().GetDiamondNumber() < dimondsNumber) {
    Player().TriggerActivityWindows(occasion::GemsShort, occasion::kNoItem);
    return ShowRefusal(noDimonds, kNoticeRest, kNoticeTop);
  }
  Player().ChangeDiamond(-dimondsNumber, true, true);
  UIDatamManager::RewardAnimMove(icon->object, {kind, 0, number});
  // Other kinds are paid out as well, but send no event here.
  if (kind == RewardKind::Gold) SdkHolder::LogEvent(SdkEventName::ExchangeGolde);
  if (kind == RewardKind::Shovels) SdkHolder::LogEvent(SdkEventName::ExchangeShove);
}
