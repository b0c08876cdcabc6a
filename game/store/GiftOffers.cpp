#include "game/store/GiftOffers.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/content/Json.h"
#include "engine/platform/OutsideServices.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/SdkHolder.h"
#include "game/store/offers/LimitedGiftPackitem.h"

namespace {
constexpr GiftOffer kOffers[] = {
    {10001, "1", 1.99f, 12, "", 0, 100},
    {10002, "2", 4.99f, 30, "", 0, 300},
    {10003, "3", 9.99f, 68, "", 0, 700},
    {10004, "4", 24.99f, 163, "", 0, 2000},
    {10005, "5", 49.99f, 328, "", 0, 4500},
    {10006, "6", 99.99f, 648, "", 0, 10000},
    {0, "7", 1.99f, 12},
    {0, "8", 9.99f, 68},
    {1, "9", 0.99f, 6, "GiftName1"},
    {2, "10", 2.99f, 18, "GiftName2"},
    {3, "11", 4.99f, 30, "GiftName3"},
    {4, "12", 9.99f, 68, "GiftName4"},
    {5, "13", 9.99f, 68, "GiftName4"},
    {1001, "14", 0.99f, 6, "GiftName5", 95},
    {2001, "15", 4.99f, 30, "GiftName7", 75},
    {3001, "16", 14.99f, 98, "GiftName9", 60},
    {1002, "17", 1.99f, 12, "GiftName6", 90},
    {2002, "18", 7.99f, 50, "GiftName8", 80},
    {3002, "19", 19.99f, 128, "GiftName10", 70},
    {0, "20", 9.99f, 68},
    {4001, "21", 39.99f, 258, "GiftName11", 50},
    {kNoAdsGift, "22", 9.99f, 68},
    {5001, "23"},
    {6001, "24"},
};

const GiftOffer* Find(const auto& wanted, auto GiftOffer::*field) {
  const GiftOffer* offer = std::ranges::find(kOffers, wanted, field);
  return offer == std::end(kOffers) ? nullptr : offer;
}
}  // namespace

const GiftOffer* FindGiftOffer(int id) { return id > 0 ? Find(id, &GiftOffer::id) : nullptr; }
const GiftOffer* FindProduct(const std::string& product) {
  return Find(product, &GiftOffer::product);
}
const GiftOffer* FindGemPack(int gems) { return Find(gems, &GiftOffer::gems); }

std::string NameText(const GiftOffer& offer) {
  const bool isWeekly = offer.id == 4 || offer.id == 5;
  return GetText("UI", offer.name) + (isWeekly ? std::to_string(offer.id - 3) : "");
}

std::optional<LimitedGiftPackData> FindLimitedOffer(const std::string& activity) {
  if (activity.empty() || !PlayerDataManage::_instance) return std::nullopt;
  for (const auto* offers : {&Player().activitiesRes, &Player().formerOffers})
    for (const KestromActivity& offer : offers->listKestromActivity)
      if (offer.activityid == activity) return OfferOf(offer);
  return std::nullopt;
}

float PriceOf(const std::string& product, const std::string& activity) {
  if (const auto limited = FindLimitedOffer(activity)) return limited->_now_price;
  const GiftOffer* offer = FindProduct(product);
  if (!offer) return 0;
  return SdkHolder::IsChiese() ? static_cast<float>(offer->yuan) : offer->dollars;
}

float PriceOf(const StoreOrder& order) {
  if (order.price > 0) return order.price;
  LimitedGiftPackData_Back offer;
  return FromJson(order.brings, offer) && offer._now_price > 0
             ? offer._now_price
             : PriceOf(order.goods, order.activity);
}

std::string Money(float price) {
  return SdkHolder::IsChiese() ? fmt::format("{}元", price) : fmt::format("${}", price);
}

std::string OffText(int percent) {
  return SdkHolder::IsChiese() ? fmt::format("{}折", (100 - percent) / 10.)
                               : fmt::format("{}% OFF", percent);
}

std::string PriceText(const std::string& product) { return Money(PriceOf(product)); }
