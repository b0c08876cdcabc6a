#include "game/store/Purchase.h"

#include <algorithm>
#include <array>

#include "engine/platform/OutsideServices.h"
#include "engine/platform/ParseNumber.h"
#include "engine/platform/SaveFiles.h"
#include "game/menus/popups/ChangeTimePop.h"
#include "game/profile/CloudPop.h"
#include "game/profile/OnlineDataManage.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/Reward.h"
#include "game/services/ADLoading.h"
#include "game/services/SdkHolder.h"
#include "game/services/SdkId.h"
#include "game/store/BackGift.h"
#include "game/store/GiftGrants.h"
#include "game/store/GiftOffers.h"
#include "game/store/offers/LimitedGiftPackControl.h"
#include "game/store/offers/LimitedGiftPackitem.h"

namespace {
constexpr int kFirstOffer = 1000;  // smaller product ids are gifts

bool IsCovered() { return ADLoading::_instance && ADLoading::_instance->IsWaiting(); }

void Cover(Component* owner, ADLoading::Code code) {
  if (ADLoading::_instance) ADLoading::_instance->OpenFor(owner, code);
}

void Uncover(bool succeeded, ADLoading::Code code) {
  ADLoading* overlay = ADLoading::_instance;
  if (!overlay) return;
  if (succeeded)
    overlay->CloseADLoading();
  else
    overlay->OpenADLoadFailed(code);
}

// Accounts take turns on a device, and the store may confirm a payment when the next one plays.
bool IsHis(const StoreOrder& order) {
  const std::string& account = Player().AppID;
  return order.account.empty() || account.empty() || order.account == account;
}

bool IsOf(const StoreProduct& product, const StoreOrder& order) {
  if (order.goods != product.id) return false;
  return product.activity.empty() || LimitedOffers::OfferIn(order)._onceID == product.activity;
}

// Paid for in a run that ended too early, or on a screen that had gone.
bool BringsWhatWasPaid(const StoreProduct& product, const std::function<void()>& onPaid) {
  const SavesTogether goodsAndOrder;
  if (BackGift::Owes(product.id)) {
    onPaid();
    BackGift::Settle(product.id);
    return true;
  }
  bool hasCome = false;
  Services().FinishOrders([&](const StoreOrder& order) {
    if (hasCome || !IsHis(order) || !IsOf(product, order)) return false;
    SdkHolder::CountSpending(PriceOf(order));
    onPaid();
    return hasCome = true;
  });
  return hasCome;
}

// What outlasts a game comes along from the other one, whichever of them he keeps.
bool IsInOtherGame(const StoreProduct& product) {
  std::vector<Reward> goods;
  if (product.id == kVipProduct) {
    goods = {{RewardKind::Vip}};
  } else if (product.id == kNoAdsProduct) {
    goods = {{RewardKind::NoAds}};
  } else if (const auto offer = FindLimitedOffer(product.activity)) {
    goods = RewardsOf(*offer);
  } else if (const GiftOffer* gift = FindProduct(product.id)) {
    if (const auto* row = ReadGiftPackage::_instence->GetStructByID(gift->id))
      goods = RewardsOf(row->GiftList);
  }
  return std::ranges::any_of(goods, [](const Reward& good) {
    return OnlineDataManage::_instance->IsOnlyInOtherGame(good);
  });
}
}  // namespace

bool HasAllOffers() {
  constexpr std::array channels{"Toutiao", "kuaishou", "_default_", "mj"};
  return !SdkHolder::IsChiese() || Build::Text("system") != "android" ||
         std::ranges::count(channels, SdkId::Channel) > 0;
}

void Buy(Component* owner, const StoreProduct& product, std::function<void()> onPaid) {
  if (IsCovered()) return;
  if (BringsWhatWasPaid(product, onPaid)) {
    SdkHolder::Upload();
    return ChangeTimePop::Tell(ChangeTimePop::PurchaseBack);
  }
  if (IsInOtherGame(product) && CloudPop::_instence) {
    UIBase* offer = dynamic_cast<UIBase*>(owner);
    if (offer && offer->IsOpen()) offer->CloseLayer();  // he will have it before he is back
    return CloudPop::_instence->OpenThisLayer(CloudPop::Owned);
  }
  const float price = PriceOf(product.id, product.activity);
  if (!OnlineDataManage::_instance->isEnablePurchase(price)) return;
  Cover(owner, ADLoading::Purchase);
  const SdkCallback answer(owner, [=](int code, const std::string&) {
    Uncover(code == 1, ADLoading::Purchase);
    if (code != 1) return;
    onPaid();
    SdkHolder::Upload();
  });
  if (!product.activity.empty() && SdkHolder::IsChiese())
    SdkHolder::BuyProductIdActivity(product.id, product.activity, price, answer);
  else
    SdkHolder::BuyProductId(product.id, product.activity, answer);
}

void UnlockLevels(bool all) {
  if (all)
    Player().UpUnlockLevelAll();
  else
    Player().UpUnlockLevel();
  Player().SetBuyFreeGetLevelReward(true);
}

void DeliverPaidOrders() {
  bool hasOfferCome = false;
  Services().FinishOrders([&](const StoreOrder& order) {
    if (!IsHis(order)) return false;
    const int gift = ParseNumber<int>(order.goods).value_or(kFirstOffer);
    if (gift >= kFirstOffer) {
      const bool hasCome = LimitedGiftPackControl::_instance->GetbackSignedGift(order);
      hasOfferCome |= hasCome;
      return hasCome;
    }
    const bool isLevels = order.goods == kTenLevels || order.goods == kAllLevels;
    if (!isLevels && !BackGift::Bring(order)) return false;
    SdkHolder::CountSpending(PriceOf(order));
    if (isLevels) UnlockLevels(order.goods == kAllLevels);
    hasOfferCome |= isLevels;
    return true;
  });
  if (!hasOfferCome) return;
  SdkHolder::Upload();
  ChangeTimePop::Tell(ChangeTimePop::PurchaseBack);
}

void WatchAd(Component* owner, const std::string& placement, std::function<void()> onWatched,
             std::function<void()> onFailed) {
  if (IsCovered()) return;
  Cover(owner, ADLoading::Ad);
  SdkHolder::ClickAd(placement, {owner, [=](int code, const std::string&) {
                                   Uncover(code == 1, ADLoading::Ad);
                                   if (code == 1)
                                     onWatched();
                                   else if (onFailed)
                                     onFailed();
                                 }});
}

void CountRaisedReward() {
  AchievementManager::_instance->CompleteAchievementByType(DataStruct::AchievementType::Look_AD, 1,
                                                           0, true);
}
