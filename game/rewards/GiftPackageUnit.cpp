#include "game/rewards/GiftPackageUnit.h"

#include <algorithm>
#include <iterator>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadGiftPackage.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIReadImage.h"
#include "game/rewards/Reward.h"

REGISTER(GiftPackageUnit, RewardCell)

using DataStruct::GiftType::NoAdImage, DataStruct::GiftType::NoAdReward,
    DataStruct::GiftType::Role_Fram, DataStruct::GiftType::SniperRole;

namespace {
constexpr Color kWhite{1, 1, 1, 1}, kGreen{0.149f, 0.996f, 0.369f, 1};

// What only a pack can hold.
struct PackGood {
  DataStruct::GiftType kind;
  const char *picture, *name;
};
constexpr PackGood kPackGoods[] = {{Role_Fram, "UI/公用/未知角色碎片", "HeroCards"},
                                   {NoAdImage, "UI/公用/去广告", "EliminateADS"},
                                   {NoAdReward, "UI/公用/每日礼包", "DailyTitleGiftText"}};

const PackGood* FindPackGood(DataStruct::GiftType kind) {
  const auto good = std::ranges::find(kPackGoods, kind, &PackGood::kind);
  return good == std::end(kPackGoods) ? nullptr : good;
}
}  // namespace

std::string NameOf(DataStruct::GiftType kind, const DataStruct::GiftGood& good) {
  const PackGood* known = FindPackGood(kind);
  return known ? GetText("UI", known->name) : NameOf(FromGift(kind, good));
}

void GiftPackageUnit::SetData(DataStruct::GiftType kind, const DataStruct::GiftGood& good,
                              bool isBack) {
  const Reward reward = FromGift(kind, good);
  Show(reward);
  if (const PackGood* known = FindPackGood(kind))
    picture->sprite = UIReadImage::ReadUISprite(known->picture, known->picture);

  const bool isNamed = isSmall && reward.kind == RewardKind::Hero && (isBack || kind == SniperRole);
  const bool counts = kind != NoAdImage && kind != NoAdReward &&
                      (!isSmall || reward.kind != RewardKind::Experience);
  const int64_t number = reward.kind == RewardKind::None ? good.Number : reward.amount;
  amount->SetText(isNamed ? NameOf(reward) : counts ? before + AmountText(number) : "");
  const bool isGreen = isNamed || kind == Role_Fram || reward.kind == RewardKind::Fragments ||
                       reward.kind == RewardKind::Experience;
  amount->color = isGreen ? kGreen : kWhite;
}
