#include "game/store/shop/ShopGoods.h"

#include "engine/content/Words.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/profile/OfferOccasion.h"
#include "game/profile/PlayerDataManage.h"
#include "game/store/GiftOffers.h"
#include "game/store/Purchase.h"
#include "game/store/ScoreManager.h"

REGISTER(GemsUnit, Component)
REGISTER(ExchangeUnit, Component)
WORDS(ExchangeUnit, kind, "none gold gems shovels medals guides")

namespace {
struct GemPack {
  int gems;
  const char* product;  // of the store
  SdkEventName touched, bought;
};
constexpr GemPack kGemPacks[] = {
    {100, "1", SdkEventName::Buy_Diamond_100_Touch, SdkEventName::Buy_Diamond_100_Complete},
    {300, "2", SdkEventName::Buy_Diamond_300_Touch, SdkEventName::Buy_Diamond_300_Complete},
    {700, "3", SdkEventName::Buy_Diamond_700_Touch, SdkEventName::Buy_Diamond_700_Complete},
    {2000, "4", SdkEventName::Buy_Diamond_2000_Touch, SdkEventName::Buy_Diamond_2000_Complete},
    {4500, "5", SdkEventName::Buy_Diamond_4500_Touch, SdkEventName::Buy_Diamond_4500_Complete},
    {10000, "6", SdkEventName::Buy_Diamond_10000_Touch, SdkEventName::Buy_Diamond_10000_Complete},
};

const GemPack* PackOf(int gems) {
  for (const GemPack& pack : kGemPacks)
    if (pack.gems == gems) return &pack;
  return nullptr;
}

constexpr float kNoticeRest = -55, kNoticeTop = -20;
}  // namespace

void GemsUnit::SetData() {
  numberText->SetText(std::to_string(dimondsNumber));
  if (const GemPack* pack = PackOf(dimondsNumber)) moneyText->SetText(PriceText(pack->product));
}

void GemsUnit::OnDimondsButton() {
  PlayBigClick();
  const GemPack* pack = PackOf(dimondsNumber);
  if (!pack) return;
  SdkHolder::LogEvent(SdkEventName::Buy_Diamond_Touch);
  SdkHolder::LogEvent(pack->touched);
  Buy(this, pack->product, [this, pack] {
    EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
    const Reward gems{RewardKind::Gems, 0, pack->gems};
    Grant(gems);
    FlyHome(gems, icon->object);
    ScoreManager::_instance->AddMaxScoreByDiamond(pack->gems);
    SdkHolder::LogEvent(SdkEventName::Buy_Diamond_Complete);
    SdkHolder::LogEvent(pack->bought);
  });
}

void ExchangeUnit::SetData() {
  numberText->SetText(AmountText(number));
  dimondsNumberText->SetText(AmountText(dimondsNumber));
}

void ExchangeUnit::OnBuyButton() {
  PlayBigClick();
  if (Player().GetDiamondNumber() < dimondsNumber) {
    Player().TriggerActivityWindows(occasion::GemsShort, occasion::kNoItem);
    return RiseAndSink(noDimonds, kNoticeRest, kNoticeTop);
  }
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  const Reward good{kind, 0, number};
  Player().ChangeDiamond(-dimondsNumber, true, true);
  Grant(good);
  FlyHome(good, icon->object);
  if (kind == RewardKind::Gold) SdkHolder::LogEvent(SdkEventName::ExchangeGolde);
  if (kind == RewardKind::Shovels) SdkHolder::LogEvent(SdkEventName::ExchangeShove);
}
