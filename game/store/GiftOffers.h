// What the store sells, what it costs, and which gift it brings. Limited offers come from the
// publisher, and are found by their activity.
#pragma once
#include <optional>
#include <string>

struct LimitedGiftPackData;
struct StoreOrder;

// Gifts are rows of "Json/GiftData", and beside them packs of gems and the pack that ends the ads.
inline constexpr int kNoAdsGift = 20001;
inline constexpr const char *kVipProduct = "20", *kNoAdsProduct = "22";

struct GiftOffer {
  int id;  // of the gift; 0: VIP, levels without videos
  const char* product;
  float dollars = 0;
  int yuan = 0;
  const char* name = "";  // text key
  int off = 0;            // percent of what it was, told of gifts that are dug up
  int gems = 0;           // of a pack of gems
};

const GiftOffer* FindGiftOffer(int id);  // or none
const GiftOffer* FindProduct(const std::string& product);
const GiftOffer* FindGemPack(int gems);

// The weekly pack and its twin share a name and are numbered.
std::string NameText(const GiftOffer& offer);

std::optional<LimitedGiftPackData> FindLimitedOffer(const std::string& activity);

// In the money of this edition. A limited offer has a price of its own.
float PriceOf(const std::string& product, const std::string& activity = "");
float PriceOf(const StoreOrder& order);  // as he has paid it, whatever it costs by now
std::string Money(float price);          // "$0.99", or "6元" in the Chinese edition
std::string OffText(int percent);        // "75% OFF", or "2.5折" there
std::string PriceText(const std::string& product);
