// Goods that are the player's without a purchase now: paid for in an earlier run that ended before
// they arrived, or brought by a code. The card lists them, a tap takes them. Until then they are
// written down, and every start of the menu shows them again.
#pragma once
#include "game/foundation/tables/ReadGiftPackage.h"
#include "game/foundation/ui/UIBase.h"
#include "game/rewards/GiftRewaardPop.h"

class Text;
struct StoreOrder;

class BackGift : public UIBase {
 public:
  enum Reason { Returned, FromCode, DoubleReward };
  static inline Ref<BackGift> _instence;

  // set in the scene file
  Ref<Text> title, des;
  Ref<SceneObject> pairtic;
  FIELDS(title, des, pairtic)
  OPERATIONS(OnRecive)

  void Created() override { _instence = this; }
  void Started() override;
  // In a battle they wait for the menu.
  // The store's products 1 to 24. VIP waits on the player's page; what is no goods is skipped.
  static void ShowThisLayer(const List<int>& products, Reason reason);
  static void ShowThisLayer(const DataStruct::GiftGoods& goods, Reason reason);
  // What was paid for, also when the store or its tables no longer have the product: an order
  // remembers the contents. False: an older game's order does not.
  static bool Bring(const StoreOrder& order);
  static std::string ContentsOf(const std::string& product);
  void OnRecive();

  static DataStruct::GiftGoods GetRewardList(const List<int>& gifts);  // as GiftOffers.h counts
  static DataStruct::GiftGoods SortArray(const DataStruct::GiftGoods& goods);  // heroes last

  static bool Owes(const std::string& product);    // it has been paid for and waits to be taken
  static void Settle(const std::string& product);  // once: it came another way

  static bool GetVipBack();  // VIP waits to be taken back
  static void SetVipBack(int product);

 private:
  void Show();
  Routine ComeInTurn();
};

// What was received, on its way to where it is kept.
class BackGiftReceive : public GiftRewaardPop {
 public:
  static inline Ref<BackGiftReceive> _instence;
  void Created() override { _instence = this; }
};
