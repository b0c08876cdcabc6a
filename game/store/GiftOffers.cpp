#include "game/store/GiftOffers.h"

#include "game/foundation/facade/SdkHolder.h"

const GiftOffer* FindGiftOffer(int id) {
  static constexpr GiftOffer kOffers[] = {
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
  for (const GiftOffer& offer : kOffers)
    if (offer.id == id) return &offer;
  return nullptr;
}

std::string PriceText(const std::string& dollars, int yuan) {
  return SdkHolder::IsChiese() ? std::to_string(yuan) + "元" : "$" + dollars;
}
