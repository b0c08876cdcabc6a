#include "game/rewards/GiftPackageUnit.h"

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadGiftPackage.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIReadImage.h"
#include "game/rewards/Reward.h"

REGISTER(GiftPackageUnit, RewardCell)

using enum DataStruct::GiftType;

namespace {
constexpr Color kWhite{1, 1, 1, 1}, kGreen{0.149f, 0.996f, 0.369f, 1};

// What only a pack can hold.
const char* PackPicture(DataStruct::GiftType kind) {
  switch (kind) {
    case Role_Fram:
      return "UI/公用/未知角色碎片";
    case NoAdImage:
      return "UI/公用/去广告";
    case NoAdReward:
      return "UI/公用/每日礼包";
    default:
      return nullptr;
  }
}
}  // namespace

void GiftPackageUnit::SetData(DataStruct::GiftType kind, const DataStruct::GiftGood& good,
                              bool isBack) {
  const Reward reward = FromGift(kind, good);
  Show(reward);
  if (const char* path = PackPicture(kind)) picture->sprite = UIReadImage::ReadUISprite(path, path);

  const bool isNamed = isSmall && reward.kind == RewardKind::Hero && (isBack || kind == SniperRole);
  const bool counts = kind != NoAdImage && kind != NoAdReward &&
                      (!isSmall || reward.kind != RewardKind::Experience);
  amount->SetText(isNamed ? NameOf(reward) : counts ? before + AmountText(good.Number) : "");
  const bool isGreen = isNamed || kind == Role_Fram || reward.kind == RewardKind::Fragments ||
                       reward.kind == RewardKind::Experience;
  amount->color = isGreen ? kGreen : kWhite;
}
