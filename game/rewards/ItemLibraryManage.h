// Draws loot from weighted libraries: digs on the map, the shop's daily gift, what monsters drop. A
// dig's libraries grow likelier each time they are passed over.
#pragma once
#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/ReadItemLibraryData.h"
#include "game/foundation/tables/RewardData.h"

struct lItemLibrarySave {
  Map<int, int> _shovel_library;  // digs since each library was last chosen
  int _shovel_eq_number = 0;
  std::string _shovel_Gift_time;
  bool _is_shovel_Gift = false;  // handed out today
  FIELDS(_shovel_library, _shovel_eq_number, _shovel_Gift_time, _is_shovel_Gift)
};

class ItemLibraryManage : public SavingManager<lItemLibrarySave> {
 public:
  using RewardData = DataStruct::RewardData;
  using ItemLibraryType = DataStruct::ItemLibraryType;
  static inline Ref<ItemLibraryManage> _instance;

  // A dig's result beside the usual kinds of loot
  static constexpr int kOpenedChallenge = 0, kShovelGift = 6;

  ItemLibraryManage();
  void Created() override;
  void Started() override { LoadingData(); }

  int GetItemLibraryIDByType(ItemLibraryType type);  // 0: there is none
  RewardData GetItemIDByID(int library) const;       // grants nothing
  RewardData GetItemIDByType(ItemLibraryType type);  // a dig grants what it finds
  void UpdateByDay();

 protected:
  void StartAnew() override;
  void Repair() override;

 private:
  bool FindGift(RewardData& found);
  void Grant(const RewardData& item);
};

// Hands one item of a library to the player. The caller saves the profile; a chest saves itself.
void PayLoot(const DataStruct::RewardData& item);
bool IsLoot(const DataStruct::RewardData& item);  // something that can be paid
