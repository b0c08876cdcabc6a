// A copy of the game in the cloud, as it was read: nothing here asks or changes the running game.
#pragma once
#include <optional>
#include <string>

#include "game/profile/OnlineDataManage.h"
#include "game/profile/PlayerSaveData.h"
#include "game/profile/PurchaseLedger.h"

struct CloudCopy {
  BundleEntries entries;
  OnlineSaveData counts = {};

  // Earlier versions counted neither changes nor purchases.
  bool IsOfEarlierVersion() const { return counts._changes.empty(); }
  std::optional<PlayerSaveData> Player() const;
  ResetPlayerData Goods() const;  // without gems
  int ValueOfPurchases() const;   // what the player's value tells of them, beside VIP
};
