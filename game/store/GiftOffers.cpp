#include "game/store/GiftOffers.h"

#include <string_view>
#include <utility>

#include "game/foundation/facade/SdkHolder.h"
#include "game/foundation/tables/ParseNumber.h"

namespace {
constexpr GiftOffer kOffers[] = {
    {1, "GiftName1", "9", "0.99", 6, ""},
    {2, "GiftName2", "10", "2.99", 18, ""},
    {3, "GiftName3", "11", "4.99", 30, ""},
    {4, "GiftName4", "12", "9.99", 68, ""},
    {5, "GiftName4", "13", "9.99", 68, ""},
    {1001, "GiftName5", "14", "0.99", 6, "95%off"},
    {1002, "GiftName6", "17", "1.99", 12, "90%off"},
    {2001, "GiftName7", "15", "4.99", 30, "75%off"},
    {2002, "GiftName8", "18", "7.99", 50, "80%off"},
    {3001, "GiftName9", "16", "14.99", 98, "60%off"},
    {3002, "GiftName10", "19", "19.99", 128, "70%off"},
    {4001, "GiftName11", "21", "39.99", 258, "50%off"},
};

struct OtherPrice {
  std::string_view product;
  float dollars, yuan;
};
constexpr OtherPrice kOtherPrices[] = {  // gems, no ads, VIP
    {"1", 1.99f, 12},   {"2", 4.99f, 30}, {"3", 9.99f, 68}, {"4", 24.99f, 163}, {"5", 49.99f, 328},
    {"6", 99.99f, 648}, {"7", 1.99f, 12}, {"8", 9.99f, 68}, {"20", 9.99f, 68},  {"22", 9.99f, 68}};
}  // namespace

const GiftOffer* FindGiftOffer(int id) {
  for (const GiftOffer& offer : kOffers)
    if (offer.id == id) return &offer;
  return nullptr;
}

float DollarsFor(const std::string& product) {
  for (const GiftOffer& offer : kOffers)
    if (offer.product == product) return ParseNumber<float>(offer.dollars).value_or(0);
  for (const OtherPrice& other : kOtherPrices)
    if (other.product == product) return other.dollars;
  return 0;
}

float YuanFor(const std::string& product) {
  for (const GiftOffer& offer : kOffers)
    if (offer.product == product) return static_cast<float>(offer.yuan);
  for (const OtherPrice& other : kOtherPrices)
    if (other.product == product) return other.yuan;
  return 0;
}

std::string PriceText(const std::string& dollars, int yuan) {
  return SdkHolder::IsChiese() ? std::to_string(yuan) + "元" : "$" + dollars;
}
