/*
 * Runs the shop tab and decides which of its sections stand there. ShowThisLayer fills everything
 * through SetData, starts the refresh of the daily gifts and, on coming from another tab, slides
 * the sections in. A change of gift pack takes two steps: SetGiftData(true) chooses and fills the
 * next card, then StartBuyGiftAnim moves the strip to it, or folds the section when no pack is
 * left. giftID and the position of the strip tell the second step what the first one left to do.
 */
#include "game/store/shop/ShopControler.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/platform/Build.h"
#include "engine/ui/Button.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Sight.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/LayerControler.h"
#include "game/profile/ResetData.h"
#include "game/rewards/GiftRewaardPop.h"
#include "game/rewards/Reward.h"
#include "game/services/SdkHolder.h"
#include "game/services/SdkId.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/AdMark.h"
#include "game/store/BackGift.h"
#include "game/store/GiftOffers.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/Purchase.h"
#include "game/store/ShopDataManage.h"
#include "game/store/shop/DailyUnit.h"
#include "game/store/shop/GiftPackage.h"
#include "game/store/shop/ShopGoods.h"

REGISTER(ShopControler, Component)

using namespace std::chrono_literals;

namespace {
constexpr float kBesidePage = 1000, kSlidesIn = 0.3f, kNextSlides = 0.1f;
constexpr float kFolded = -12;  // takes the gap to the next section back
constexpr float kGoesAway = 800;
constexpr float kFromCardToCard = 720;
constexpr int kLastSlot = 4;  // the weekly pack and its twin share it

GiftPackageDataManager& Packs() { return *GiftPackageDataManager::_instence; }
// Pack 1 stands at 0, pack 2 at -720 and pack 4 at -2160; pack 5 is held to slot 4 and gets -2160
// too.
float StripAt(int pack) {
  return -kFromCardToCard * static_cast<float>(std::min(pack, kLastSlot) - 1);
}

// Some Chinese stores take no money for gems.
bool SellsGems() {
  return Build::Text("system") != "android" ||
         (SdkId::Channel != "Taptap" && SdkId::Channel != "Hykb");
}
bool SellsNoAds() {
  return HasAllOffers() || SdkId::Channel == "duoku" || SdkId::Channel == "mirelo";
}
}  // namespace

void ShopControler::Created() {
  _instence = this;
  Packs().LoadingData();
}

void ShopControler::Started() {
  GiftRewaardPop::_instence->closed.Add(this, [this] {
    // The strip waits for the popup to close, so that the slide is not hidden behind it.
    if (GiftRewaardPop::_instence->is_shopGift) StartBuyGiftAnim();
  });
  BackGiftReceive::_instence->closed.Add(this, &ShopControler::TakeOffWhatCameOtherwise);
  ReadTextConfig::languageChanged.Add(this, &ShopControler::GetText);
}

bool ShopControler::RefreshRedPoint() const {
  const GiftSaveData* pack = Packs().GetShowGift();
  if (pack && pack->is_showRedPoint) return true;
  const ShopDataManage& gifts = *ShopDataManage::_instance;
  return gifts._save_data._receive_number < gifts._save_data._reward_list.Count() &&
         gifts.GetReceiveBySurplus() == 0ms;
}

// ---------------------------------------------------------------------------------------- entering
void ShopControler::ShowThisLayer(bool comesFromAnotherTab) {
  SetData();
  // Stopped first, so that entering the tab again does not leave two loops running.
  StopRoutine(&ShopControler::RefreshDaily);
  StartRoutine(&ShopControler::RefreshDaily);
  if (!comesFromAnotherTab) return;
  scroll->StopMovement();
  scroll->SetPart(1);
  // Sections start 0.1 s apart: the first moves from 0.2 to 0.5 s, the second from 0.3 to 0.6 s.
  float delay = 0.2f;
  for (const Ref<SceneObject>& section : fourMoveList) {
    section->SetLocalPosition({kBesidePage, section->LocalPosition().y, 0});
    MoveXTo(section, 0, kSlidesIn).Delay(delay);
    ui::Moves(*section, delay + kSlidesIn);
    delay += kNextSlides;
  }
}

void ShopControler::SetData() {
  SetGiftData(false);
  SetNoAdData();
  SetDailyData();
  gemsObj->Show(SellsGems());
  GetText();
}

void ShopControler::GetText() {
  for (const Ref<GiftPackage>& card : giftPackageList) card->GetText();
  noAdButtonText->SetText(::GetText("UI", "BUG") + "  " + PriceText(kNoAdsProduct));
  for (const Ref<GemsUnit>& good : gemsUnitList) good->SetData();
  for (const Ref<ExchangeUnit>& good : exchangeList) good->SetData();
  SetDailyData();
}

void ShopControler::SetLayerValue(float value) {
  scroll->StopMovement();
  CountTo(this, scroll->Part(), value, 0.2f, [this](float part) { scroll->SetPart(part); });
}

void ShopControler::ShowGems() {
  // ScrollTo serves as a measure here: it jumps to the gems, the part it reached is read, and the
  // old part is put back before the scroll is animated there.
  const float from = scroll->Part();
  scroll->ScrollTo(*gemsObj);
  const float to = scroll->Part();
  scroll->SetPart(from);
  SetLayerValue(to);
}

// ------------------------------------------------------------------------------------ gift packs
void ShopControler::SetGiftData(bool isNext) {
  GiftSaveData* pack = Packs().GetShowGift();
  if (!pack) {
    // With isNext the place stays up, because StartBuyGiftAnim still has to fold it away.
    if (!isNext) giftShowObj->Show(false);
    return;
  }
  const int before = std::exchange(giftID, pack->id);
  // Read before SetRedPointTrue, since Pop at the end still depends on it.
  const bool isNew = pack->is_showRedPoint;
  if (isNew) pack->SetRedPointTrue();
  GiftPackage& card = *giftPackageList[giftID - 1];
  card.SetData(*pack);
  // From 2 to 3 the strip must travel from -720 to -1440, and both cards are shown meanwhile. From
  // 4 to 5 both stand at -2160, so the cards change in place.
  const bool slides = isNext && StripAt(before) != StripAt(giftID);
  for (int id = 1; id <= std::ssize(giftPackageList); id++)
    giftPackageList[id - 1]->object->Show(id == giftID || (slides && id == before));
  giftShowObj->Show(true);
  // Position and height are left to StartBuyGiftAnim, which knows by the unmoved strip that there
  // is work to do.
  if (slides) return;
  giftMoveObj->SetLocalPosition({StripAt(giftID), giftMoveObj->LocalPosition().y, 0});
  RectOf(*giftShowObj).SetHeight(RectOf(*card.object).Height());
  if (isNew) card.Pop();
}

void ShopControler::StartBuyGiftAnim() {
  if (!giftShowObj->IsOn() || giftID == 0) return;  // 0: nobody has been in the shop yet
  if (!Packs().GetShowGift()) {
    Fold(giftShowObj, giftMoveObj);
    return;
  }
  // SetGiftData has already put the strip here when nothing had to slide.
  if (giftMoveObj->LocalPosition().x == StripAt(giftID)) return;
  for (int id = 1; id < giftID; id++) giftPackageList[id - 1]->Close();
  GiftPackage* next = giftPackageList[giftID - 1].get();
  next->ComeAnimOne();
  noTouch->Show(true);
  // After 0.2 s the strip travels for 0.3 s, while the place takes the new card's height within
  // 0.2 s. The goods hidden above drop in only when both are done, and touch returns with them.
  Sequence()
      .Wait(0.2f)
      .Append(MoveXTo(giftMoveObj, StripAt(giftID), 0.3f))
      .Join(HeightTo(giftShowObj, RectOf(*next->object).Height(), 0.2f))
      .Call(this, [this, next] {
        next->ComeAnimTwo();
        noTouch->Show(false);
      });
}

// It slides away, and what stands below moves up.
Sequence ShopControler::Fold(SceneObject* place, SceneObject* inside) {
  // Touch stays blocked for the 0.6 s of both steps. The place is hidden only at the end, so that
  // its shrinking can draw the sections below up. The Sequence is returned for a caller who has
  // more to do afterwards.
  noTouch->Show(true);
  return Sequence()
      .Append(MoveXTo(inside, inside->LocalPosition().x - kGoesAway, 0.3f))
      .Append(HeightTo(place, kFolded, 0.3f))
      .Call(this, [this, place] {
        place->Show(false);
        noTouch->Show(false);
      });
}

// Packs also come by codes, in limited offers, and late from the store.
void ShopControler::TakeOffWhatCameOtherwise() {
  // Elsewhere nothing needs doing, as ShowThisLayer fills the whole shop on the next visit.
  if (LayerControler::_instence->lastButtonIndex != LayerControler::Shop) return;
  SetNoAdData();
  SetGiftData(true);
  StartBuyGiftAnim();
}

// ---------------------------------------------------------------------------------------- no ads
void ShopControler::SetNoAdData() { noAdObj->Show(SellsNoAds() && !OwnsNoAds()); }

void ShopControler::OnBuyNoAdButton() {
  PlayBigClick();
  // This may give back what he owned before he started over, so ownership is asked after it.
  ResetData::GetBackResetData();
  if (OwnsNoAds()) return;  // nobody pays twice
  Buy(this, kNoAdsProduct, [this] { NoAdBought(); });
}

void ShopControler::NoAdBought() {
  Grant({RewardKind::NoAds});
  noAdButton->interactable = false;
  noAdButtonText->SetText(::GetText("UI", "Alreadypurchased"));
  // The section is left standing for Fold; calling SetNoAdData here could hide it at once instead
  // of letting it slide away.
  Fold(noAdObj, noAdMove).Then(this, [] {
    LayerControler::_instence->OnButtonChangeLayer(LayerControler::Map, nullptr, true);
  });
}

// ------------------------------------------------------------------------------- gifts of the day
Routine ShopControler::RefreshDaily() {
  while (true) {
    // Done before the wait, so the first pass comes at once. The loop has no end of its own;
    // ShowThisLayer stops it before starting another.
    SetDailyData();
    co_await Seconds(1);
  }
}

void ShopControler::SetDailyData() {
  const ShopDataManage& gifts = *ShopDataManage::_instance;
  const auto& rewards = gifts._save_data._reward_list;
  // The shorter of the two lengths bounds the index; units beyond the rewards are left as they
  // were.
  for (int i = 0; i < std::min<int>(rewards.Count(), std::ssize(dailyUnitList)); i++)
    dailyUnitList[i]->SetData(rewards[i], i);
  ADButton->Show(!SdkHolder::IsChannel() && gifts.GetReceiveBySurplus() > 0ms &&
                 gifts._save_data._receive_number < rewards.Count());
  adText->SetText(fmt::format("-{}m", MinutesSooner(gifts.GetReceiveBySurplus())));
  // Rounded up: 90 min 10 s counts as 91 minutes and shows as 1h 31min.
  const auto minutes = std::chrono::ceil<std::chrono::minutes>(gifts.GetDayBySurplus()).count();
  dailyDes->SetText(
      ::GetText("UI", "DailyGiftsDes") +
      ToolControler::TextColor("E1D77C", fmt::format(" {}h {}min", minutes / 60, minutes % 60)));
}

void ShopControler::ADShow() {
  PlayBigClick();
  ShopDataManage& gifts = *ShopDataManage::_instance;
  // The button can stay in sight for about a second after the wait has ended.
  if (gifts.GetReceiveBySurplus() == 0ms) return;
  const auto report = [] { SdkHolder::LogEvent("adv_action", {{"scene", "10"}}); };
  WatchAd(
      this, "Daily Gift",
      [this, report] {
        report();
        // Shortened first and saved after, so that the save holds the new wait.
        ShopDataManage::_instance->ExpediteAD(kAdMinutes);
        ShopDataManage::_instance->SaveData(false);
        SetDailyData();
      },
      report);
}
