// What the gifts of "Json/GiftData" are called and cost in the store: packs of the shop, gifts that
// are dug up.
#pragma once
#include <string>

struct GiftOffer {
  int id;               // of the gift's row
  const char* name;     // text key
  const char* product;  // of the store
  const char* dollars;
  int yuan;
  const char* discount;  // label; empty for the shop's packs
};

const GiftOffer* FindGiftOffer(int id);  // none for gifts that are not for sale

// Of everything the store sells but limited offers.
float DollarsFor(const std::string& product);
float YuanFor(const std::string& product);

// "$0.99", or "6元" in the Chinese edition.
std::string PriceText(const std::string& dollars, int yuan);
inline std::string PriceText(const GiftOffer& offer) {
  return PriceText(offer.dollars, offer.yuan);
}
