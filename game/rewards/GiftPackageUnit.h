// The reward cell of gift packs: it knows the gift table's kinds. `content/parts/giftcell.xml` is
// one with a frame.
//
//   cell->SetData(kind, number, gift->chestID[place]);
#pragma once
#include "game/rewards/RewardCell.h"

namespace DataStruct {
enum class GiftType;
}

class GiftPackageUnit : public RewardCell {
 public:
  // id: which chest or piece of equipment. isBack: its owner gets it back, heroes by their name.
  void SetData(DataStruct::GiftType kind, int64_t number, int id, bool isBack = false);
};
