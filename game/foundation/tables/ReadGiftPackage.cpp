#include "game/foundation/tables/ReadGiftPackage.h"

#include "engine/content/Load.h"
#include "engine/ui/Sprite.h"
#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadGiftPackage, Component)

namespace {
GiftGoods ContentsOf(const GiftStrct& row) {
  GiftGoods goods;
  for (const rewardStruct& reward : row.RewardList) {
    const GiftType type = static_cast<GiftType>(reward.type);
    if (goods.Contains(type))
      throw CellError(&row.Reward, "kind " + std::to_string(reward.type) + " occurs twice");
    goods[type] = {reward.number, reward.id};
  }
  return goods;
}
}  // namespace

void ReadGiftPackage::Created() {
  _instence = this;
  ReadTable<GiftStrct>("Json/GiftData", [this](GiftStrct& row) {
    row.RewardList = Items<rewardStruct, 3>(row.Reward, Misfit::Skip);
    giftDataStructList.push_back({row.ID, ContentsOf(row)});
    if (row.Type == 2) shovolGiftList.push_back(row);
    giftStaticStruct.push_back(std::move(row));
  });
}

const GiftDataStruct* ReadGiftPackage::GetStructByID(int id) const {
  for (const GiftDataStruct& gift : giftDataStructList)
    if (gift.id == id) return &gift;
  return nullptr;
}

const GiftStrct& ReadGiftPackage::GetStaticDataByID(int id) const {
  static const GiftStrct none;
  for (auto row = giftStaticStruct.rbegin(); row != giftStaticStruct.rend(); ++row)
    if (row->ID == id) return *row;
  return none;
}

const Sprite* ReadGiftPackage::GiftSprit(int id) const {
  switch (id) {
    case 1:
    case 2:
    case 3:
      return Load<Sprite>("UI/公用/礼包图标1");
    case 4:
    case 5:
      return Load<Sprite>("UI/公用/礼包图标");
    case 1001:
    case 1002:
      return Load<Sprite>("UI/公用/礼包_1");
    case 2001:
    case 2002:
      return Load<Sprite>("UI/公用/礼包_2");
    case 3001:
    case 3002:
    case 4001:
      return Load<Sprite>("UI/公用/礼包_3");
    default:
      return nullptr;
  }
}
