#include "game/store/GiftOffers.h"

#include <fmt/format.h>

#include <string_view>

#include "game/foundation/facade/SdkHolder.h"
#include "game/foundation/tables/ReadTextConfig.h"

namespace {
constexpr GiftOffer kOffers[] = {
    {1, "GiftName1", "9", ""},
    {2, "GiftName2", "10", ""},
    {3, "GiftName3", "11", ""},
    {4, "GiftName4", "12", ""},
    {5, "GiftName4", "13", ""},
    {1001, "GiftName5", "14", "95%off"},
    {1002, "GiftName6", "17", "90%off"},
    {2001, "GiftName7", "15", "75%off"},
    {2002, "GiftName8", "18", "80%off"},
    {3001, "GiftName9", "16", "60%off"},
    {3002, "GiftName10", "19", "70%off"},
    {4001, "GiftName11", "21", "50%off"},
};

struct Price {
  std::string_view product;
  float dollars = 0;
  int yuan = 0;
};
constexpr Price kPrices[] = {
    {"1", 1.99f, 12},    {"2", 4.99f, 30},   {"3", 9.99f, 68},    {"4", 24.99f, 163},
    {"5", 49.99f, 328},  {"6", 99.99f, 648}, {"7", 1.99f, 12},    {"8", 9.99f, 68},
    {"9", 0.99f, 6},     {"10", 2.99f, 18},  {"11", 4.99f, 30},   {"12", 9.99f, 68},
    {"13", 9.99f, 68},   {"14", 0.99f, 6},   {"15", 4.99f, 30},   {"16", 14.99f, 98},
    {"17", 1.99f, 12},   {"18", 7.99f, 50},  {"19", 19.99f, 128}, {"20", 9.99f, 68},
    {"21", 39.99f, 258}, {"22", 9.99f, 68}};

Price PriceOf(const std::string& product) {
  for (const Price& price : kPrices)
    if (price.product == product) return price;
  return {};
}
}  // namespace

const GiftOffer* FindGiftOffer(int id) {
  for (const GiftOffer& offer : kOffers)
    if (offer.id == id) return &offer;
  return nullptr;
}

std::string NameText(const GiftOffer& offer) {
  const bool isWeekly = offer.id == 4 || offer.id == 5;
  return GetText("UI", offer.name) + (isWeekly ? std::to_string(offer.id - 3) : "");
}

float DollarsFor(const std::string& product) { return PriceOf(product).dollars; }
float YuanFor(const std::string& product) { return static_cast<float>(PriceOf(product).yuan); }

std::string PriceText(const std::string& product) {
  const Price price = PriceOf(product);
  return SdkHolder::IsChiese() ? fmt::format("{}元", price.yuan)
                               : fmt::format("${:.2f}", price.dollars);
}
