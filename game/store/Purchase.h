// Purchases and rewarded videos, from the press to the goods. The screen is covered until the
// answer comes, a failure is told, and what was paid goes to the cloud. A press while it is covered
// counts for nothing. What was paid for and has not come yet is not for sale: the press brings it.
//
//   Buy(this, "22", [this] { NoMoreAds(); });
//   Buy(this, {offer._priceID, offer._onceID}, [this, offer] { Give(offer); });
//   WatchAd(this, "Daily Gift", [this, cell] { cell->Expedite(30); });
//
// The calls end with their owner. Goods that were paid for and found him gone are owed: the menu
// brings them.
#pragma once
#include <functional>
#include <string>

class Component;

struct StoreProduct {
  std::string id;
  std::string activity = "";  // of a limited offer: the offer's own id
  StoreProduct(const char* id) : id(id) {}
  StoreProduct(std::string id, std::string activity = "")
      : id(std::move(id)), activity(std::move(activity)) {}
};

bool HasAllOffers();  // no: some Chinese shops on Android

// Gifts of levels that ask for no video
inline constexpr const char *kTenLevels = "7", *kAllLevels = "8";  // products of the store
void UnlockLevels(bool all);

void Buy(Component* owner, const StoreProduct& product, std::function<void()> onPaid);
void DeliverPaidOrders();  // in the menu: what was paid for and never arrived
void WatchAd(Component* owner, const std::string& placement, std::function<void()> onWatched,
             std::function<void()> onFailed = nullptr);
void CountRaisedReward();  // doubled or tripled for a video
