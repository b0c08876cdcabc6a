// What the gifts of "Json/GiftData" are called in the store: packs of the shop, gifts that are dug
// up. And what everything costs there but limited offers.
#pragma once
#include <string>

struct GiftOffer {
  int id;                // of the gift's row
  const char* name;      // text key
  const char* product;   // of the store
  const char* discount;  // label; empty for the shop's packs
};

const GiftOffer* FindGiftOffer(int id);  // none for gifts that are not for sale

// The weekly pack and its twin share a name and are numbered.
std::string NameText(const GiftOffer& offer);

float DollarsFor(const std::string& product);
float YuanFor(const std::string& product);
std::string PriceText(const std::string& product);  // "$0.99", or "6元" in the Chinese edition
