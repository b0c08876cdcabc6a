// The reward cell of gift packs: it knows the gift table's kinds. `content/parts/giftcell.xml` is
// one with a frame.
//
//   for (const auto& [kind, good] : gift->GiftList) (*cell++)->SetData(kind, good);
#pragma once
#include <string>

#include "game/rewards/RewardCell.h"

namespace DataStruct {
enum class GiftType;
struct GiftGood;
}  // namespace DataStruct

class GiftPackageUnit : public RewardCell {
 public:
  // isBack: its owner gets it back, heroes by their name.
  void SetData(DataStruct::GiftType kind, const DataStruct::GiftGood& good, bool isBack = false);
};

std::string NameOf(DataStruct::GiftType kind, const DataStruct::GiftGood& good);
