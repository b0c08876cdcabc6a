#include "game/store/Purchase.h"

#include <algorithm>
#include <array>

#include "game/foundation/facade/SdkHolder.h"
#include "game/foundation/facade/SdkId.h"
#include "game/foundation/ui/ADLoading.h"
#include "game/profile/OnlineDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/TaskDataManage.h"
#include "game/store/GiftOffers.h"

namespace {
bool Cover(Component* owner, ADLoading::Code code) {
  ADLoading* overlay = ADLoading::_instance;
  if (overlay && overlay->IsWaiting()) return false;
  if (overlay) overlay->OpenFor(owner, code);
  return true;
}

void Uncover(bool succeeded, ADLoading::Code code) {
  ADLoading* overlay = ADLoading::_instance;
  if (!overlay) return;
  if (succeeded)
    overlay->CloseADLoading();
  else
    overlay->OpenADLoadFailed(code);
}
}  // namespace

bool HasAllOffers() {
  constexpr std::array channels{"Toutiao", "kuaishou", "_default_", "mj"};
  return !SdkHolder::IsChiese() || Build::Text("system") != "android" ||
         std::ranges::count(channels, SdkId::Channel) > 0;
}

bool Buy(Component* owner, const StoreProduct& product, std::function<void()> onPaid,
         std::function<void()> onRefused) {
  const float price = PriceOf(product.id, product.activity);
  if (!OnlineDataManage::_instance->isEnablePurchase(price)) return false;
  if (!Cover(owner, ADLoading::Purchase)) return false;
  if (SdkHolder::IsBuying(product.id))
    return false;  // a late answer to the first press pays it once
  const SdkCallback answer(owner, [=](int code, const std::string&) {
    Uncover(code == 1, ADLoading::Purchase);
    if (code != 1) {
      if (onRefused) onRefused();
      return;
    }
    onPaid();
    SdkHolder::Upload();
  });
  if (!product.activity.empty() && SdkHolder::IsChiese())
    SdkHolder::BuyProductIdActivity(product.id, product.activity, price, answer);
  else
    SdkHolder::BuyProductId(product.id, product.activity, answer);
  return true;
}

void WatchAd(Component* owner, const std::string& placement, std::function<void()> onWatched,
             std::function<void()> onFailed) {
  if (!Cover(owner, ADLoading::Ad)) return;
  SdkHolder::ClickAd(placement, {owner, [=](int code, const std::string&) {
                                   Uncover(code == 1, ADLoading::Ad);
                                   if (code == 1)
                                     onWatched();
                                   else if (onFailed)
                                     onFailed();
                                 }});
}

void CountWatchedAd() {
  TaskDataManage::_instance->CompleteTask(DataStruct::TaskType::Look_Ads, 1, 0, true);
  AchievementManager::_instance->CompleteAchievementByType(DataStruct::AchievementType::Look_AD, 1,
                                                           0, true);
}
