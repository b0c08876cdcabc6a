/*
 * Fills one card of the gift pack strip, sells the pack and animates its arrival. SetData takes a
 * pack from ShopControler, lays out its goods and fixes the moment it ends; a countdown on the
 * time text then leads to TimeIsUp. Both a purchase and the end of the time have ShopControler
 * make the next pack ready before the strip moves. ComeAnimOne hides the goods and the buy button,
 * and ComeAnimTwo brings them back, so they belong together in that order.
 */
#include "game/store/shop/GiftPackage.h"

#include <algorithm>
#include <array>

#include "engine/platform/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/tables/RoleType.h"
#include "game/foundation/ui/Countdown.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/LayerControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/rewards/GiftPackageUnit.h"
#include "game/rewards/GiftRewaardPop.h"
#include "game/store/GiftGrants.h"
#include "game/store/GiftOffers.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/Purchase.h"
#include "game/store/shop/ShopControler.h"

REGISTER(GiftPackage, Component)

using namespace std::chrono_literals;
using DataStruct::GiftType;

namespace {
constexpr std::array kTimeColors{"31faad", "39c5ff", "fe23ec", "ffec6a", "ffec6a"};
}  // namespace

void GiftPackage::Created() {
  timeText->object->Add<Countdown>()->ended.Add(this, &GiftPackage::TimeIsUp);
}

void GiftPackage::SetData(GiftSaveData& pack) {
  id_ = pack.id;
  buyButton->interactable = true;
  partic->Show(true);
  ShowContents();
  // A pack with no time left still gets one second, so the countdown has an end to reach. The end
  // is kept as a moment, not a span, so GetText can run again on a change of language without
  // lengthening it.
  until_ = UtcNow() + std::max<GiftSaveData::Span>(pack.GetShownTime(), 1s);
  GetText();
}

void GiftPackage::ShowContents() {
  size_t shown = 0;
  for (const auto& [kind, good] : GoodsForPlayer(id_)) {
    if (kind == GiftType::SniperRole) continue;
    // shown counts on past the last unit, so that the check below notices goods that found no
    // place.
    if (shown < giftUnitList.size()) giftUnitList[shown]->SetData(kind, good);
    shown++;
  }
  if (shown > giftUnitList.size()) Error("GiftPackage", "礼包内容和长度不等");
  // Two heroes' cards may be one's, whom this player has.
  for (size_t i = 0; i < giftUnitList.size(); i++) giftUnitList[i]->object->Show(i < shown);
}

void GiftPackage::GetText() {
  const GiftOffer* offer = FindGiftOffer(id_);
  // Ids count from 1, so pack 3 takes kTimeColors[2] below. An id without an offer leaves the
  // texts as they are.
  if (!offer) return;
  titleText->SetText(NameText(*offer));
  CountDown(*timeText, until_, [color = kTimeColors[id_ - 1]](int64_t seconds) {
    return ::GetText("UI", "GfitRefeshTimeDes") + " " +
           ToolControler::TextColor(color, ToolControler::SecondToTimeStr(seconds));
  });
  buyButtonText->SetText(::GetText("UI", "BUG") + "  " + PriceText(offer->product));
  if (roleName)
    roleName->SetText(UIDatamManager::GetRoleOccupation(DataStruct::RoleType::Role_Sniper));
}

void GiftPackage::TimeIsUp() {
  // The next pack stays new until he comes to look.
  if (LayerControler::_instence->lastButtonIndex != LayerControler::Shop) return;
  ShopControler::_instence->SetGiftData(true);
  ShopControler::_instence->StartBuyGiftAnim();
}

// ------------------------------------------------------------------------------------------ buying
void GiftPackage::OnBuyButton() {
  PlayBigClick();
  const GiftOffer* offer = FindGiftOffer(id_);
  if (offer) Buy(this, offer->product, [this, id = id_] { BuyButtonCallBack(id); });
}

// `id` is what he has paid for: the card may show another pack by now.
void GiftPackage::BuyButtonCallBack(int id) {
  // Read before BuyGiftPackage, as the answer may change once the goods are his.
  DataStruct::GiftGoods shown = GoodsForPlayer(id);
  const DataStruct::GiftGoods split = GiftPackageDataManager::_instence->BuyGiftPackage(id);
  shown.Remove(GiftType::Role_Fram);
  // The Role_Fram entry gives way to what BuyGiftPackage returned. Numbers of a kind that is
  // listed already add up: 100 and 50 show as 150.
  for (const auto& [kind, good] : split) shown[kind].Number += good.Number;
  GiftRewaardPop::_instence->OpenThisLayer(shown, true, 0);
  ShopControler::_instence->SetGiftData(true);
  Close();
}

void GiftPackage::Close() {
  buyButton->interactable = false;
  partic->Show(false);
}

// ----------------------------------------------------------------------------------------- showing
void GiftPackage::Pop() {
  ComeAnimOne();
  object->SetScale(0);
  Pulse(object, 1.1f, 0.2f, 0.1f).Delay(0.4f).Then(this, [this] { ComeAnimTwo(); });
}

void GiftPackage::ComeAnimOne() {
  for (const Ref<GiftPackageUnit>& unit : giftUnitList) unit->object->SetScale(0);
  buyButton->object->SetScale(0);
}

void GiftPackage::ComeAnimTwo() {
  float from = 1.5f, delay = 0;
  // Each start must stay above 1 to be seen dropping. With six goods a step of 0.1 would start the
  // last at about 1.0; at 0.05 it starts at 1.25.
  const float step = giftUnitList.size() > 5 ? 0.05f : 0.1f;
  for (const Ref<GiftPackageUnit>& unit : giftUnitList) {
    SceneObject* cell = unit->object;
    // from goes in by value, as the loop lowers it before the delayed call runs.
    Sequence().Wait(delay).Call(unit, [=] { cell->SetScale(from); }).Append(ScaleTo(cell, 1, 0.2f));
    from -= step;
    delay += 0.05f;
  }
  Pulse(buyButton->object, 1.2f, 0.1f, 0.1f).Delay(delay);
}
