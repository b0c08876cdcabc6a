// What a gift has brought, in a grid; OK sends each thing flying to where it is kept. New heroes
// introduce themselves first. It only shows: the caller has granted the gift already.
#pragma once
#include <functional>
#include <vector>

#include "engine/object/Event.h"
#include "game/foundation/tables/ReadGiftPackage.h"
#include "game/foundation/ui/UIBase.h"

class GiftPackageUnit;
class GridLayout;
class Particles;

class GiftRewaardPop : public UIBase {
 public:
  enum Occasion { Other, SignIn, DayGift };  // DayGift: of the no-ads pack
  static inline Ref<GiftRewaardPop> _instence;

  // set in the scene file
  Ref<GridLayout> grid;  // of the cells
  Ref<Particles> flowers;
  FIELDS(grid, flowers)
  OPERATIONS(ClseThisLayer)

  std::vector<Ref<GiftPackageUnit>> giftPacageUnitList;  // the cells
  bool is_shopGift = true;
  int rewardType = Other;
  std::function<void()> closedCallback;  // once, when it has gone
  Event<> closed;                        // each time: the shop celebrates, the next offer may come

  void Created() override { _instence = this; }
  void Started() override;
  void OpenThisLayer(const DataStruct::GiftGoods& goods, bool shopGift, int type = Other);
  void SetData(const DataStruct::GiftGoods& goods);
  void ClseThisLayer();

  // Makes a card as high as its things need; one or two are large. words: height of what stands
  // above them.
  static void FitCard(SceneObject& card, SceneObject& list, size_t things, float words = 0);

 private:
  void OpenAfterHero();
  Routine StartShowAnimIe();
  void HasGone();
  void FlyHome(size_t place, bool& isHeroTabAwake) const;

  std::vector<DataStruct::GiftGoods::Entry> entries_;
  bool waitsForHero_ = false;
};
