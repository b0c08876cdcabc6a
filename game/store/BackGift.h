// Products that are the player's without a purchase now: paid for in an earlier run that ended
// before they arrived, or given by a code. They are granted at once, then a card shows them.
#pragma once
#include "game/foundation/tables/ReadGiftPackage.h"

class BackGift {
 public:
  // The store's products 1 to 24. Those that are no goods of their own are skipped.
  static void ShowThisLayer(const List<int>& products);

  void Add(DataStruct::GiftType kind, int64_t number, int id = 0);  // id: which chest or equipment
  void Show() const;  // nothing, when nothing was added

 private:
  void Give(int product);
  void GiveRow(int row);

  Map<DataStruct::GiftType, int64_t> gifts_;
  List<int> ids_;  // one for each
};
