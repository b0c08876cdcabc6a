#include "game/rewards/RewardPopUp.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadRoleEqData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/rewards/ChestDataManage.h"

REGISTER(RewardPopUp, UIBase)

namespace {
// So long a tap is taken for one that meant something else.
constexpr float kBackdropSeconds = 0.3f;
constexpr float kBurstSeconds = 0.5f;  // the card stays while the icons jump out of it

struct Spot {
  vec2 place, size;
};
struct Spots {
  Spot large, small;
};
const Spots kMoney{{{0, 3}, {128, 120}}, {{-68, -82}, {37, 35}}};
const Spots kShovel{{{-3, 3}, {104, 110}}, {{-70, -84}, {33, 35}}};
const Spots kGuide{{{0, 3}, {124, 120}}, {{-67.89f, -83.46f}, {38.7f, 37.45f}}};
const Spots kChest{{{7, 8}, {160, 129}}, {{-66, -82}, {44, 35}}};
const Spots kGear{{{0, 3}, {128, 120}}, {{-68, -81}, {42, 40}}};  // the small one is who wears it
const Spots kPortrait{{{4, -1}, {170, 144}}, {{-68, -81}, {42, 40}}};
const Spots kLargeChest{{{13, 5}, {178, 143}}, {{-65, -80}, {48, 39}}};

DataStruct::RoleType WearerOf(int piece) {
  return ReadRoleEqData::_instance->GetDataByID(piece).Role_Type;
}

int OwnedChests(int id) {
  int owned = 0;
  for (const ChestSaveData& chest : ChestDataManage::_instance->_save_data)
    owned += chest._chest_id == id;
  return owned;
}

bool IsLargeChest(int id) { return id == 1001 || id == 2001 || (id >= 4001 && id <= 4003); }

struct Owned {  // what the card tells beside picture and name
  std::string total, caption;
  const Spots* spots;
};

std::optional<Owned> OwnedOf(const Reward& reward) {
  const PlayerDataManage& player = Player();
  switch (reward.kind) {
    case RewardKind::Gold:
      return Owned{AmountText(player.GetGoldNumber()), "@YourGold", &kMoney};
    case RewardKind::Gems:
      return Owned{AmountText(player.GetDiamondNumber()), "@YourGems", &kMoney};
    case RewardKind::Shovels:
      return Owned{AmountText(player.GetShovelNumber()), "@YourShovel", &kShovel};
    case RewardKind::Guides:
      return Owned{AmountText(player.GetTacticalGuideNumber()), "@YourAdvancedBook", &kGuide};
    case RewardKind::Chest:
      return Owned{AmountText(OwnedChests(reward.id)), "@YourChet",
                   IsLargeChest(reward.id) ? &kLargeChest : &kChest};
    case RewardKind::Gear: {
      const int level = Heroes().GetEqLevel(reward.id);
      return Owned{"LV" + std::to_string(std::max(level, 1)),
                   UIDatamManager::GetRoleName(WearerOf(reward.id)), &kGear};
    }
    case RewardKind::Fragments: {
      const auto hero = static_cast<DataStruct::RoleType>(reward.id);
      return Owned{AmountText(Heroes().GetRoleDataByType(hero)->_role_fragment), "@HeroCards",
                   &kPortrait};
    }
    case RewardKind::Hero:
      return Owned{"@StickerNew",
                   UIDatamManager::GetRoleOccupation(static_cast<DataStruct::RoleType>(reward.id)),
                   &kPortrait};
    default:
      return std::nullopt;
  }
}

void Put(const Image& picture, const Spot& spot) {
  picture.object->SetLocalPosition(vec3(spot.place, 0));
  RectOf(*picture.object).SetSize(spot.size);
}
}  // namespace

void RewardPopUp::SetData(int type, int64_t number, bool isUpLevel) {
  SetData(FromCard(type, number), isUpLevel);
}

void RewardPopUp::SetData(const Reward& shown, bool isUpLevel) {
  FlyAway();  // what the card still showed when this came over it
  is_levelUp = isUpLevel;
  TextFontSize();
  const std::optional<Owned> owned = OwnedOf(shown);
  reward = owned ? shown : Reward{};
  if (!owned) return Warn("RewardPopUp", "there is no card for this kind of reward");
  icon->sprite = PictureOf(reward);
  smallIconl->sprite = reward.kind == RewardKind::Gear
                           ? PictureOf({RewardKind::Hero, int(WearerOf(reward.id))}, true)
                           : PictureOf(reward, true);
  Put(*icon, owned->spots->large);
  Put(*smallIconl, owned->spots->small);
  shovelText->SetText(NameOf(reward));
  shoveNumberText->object->Parent()->Show(reward.kind != RewardKind::Hero);
  shoveNumberText->SetText(AmountText(reward.amount));
  smallIconText->SetText(owned->total);
  yourShovelText->SetText(owned->caption);
}

void RewardPopUp::TextFontSize() {
  shovelText->fontSize = ByLanguage({{Chinese, 53}, {English, 53}, {Korean, 53}, {Japanese, 45}},
                                    shovelText->fontSize);
}

void RewardPopUp::Accept(bool taps) {
  confirmButton->interactable = Layermask->Get<Button>()->interactable = taps;
}

void RewardPopUp::OpenLayer() {
  CancelCalls(&RewardPopUp::CloseLayer);  // of the reward before, whose icons still fly
  is_Open = true;
  Accept(false);
  UIBase::OpenLayer();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  FadeTo(Layermask, 0.8f, kBackdropSeconds).Then(this, [this] { Accept(is_Open); });
  icon->object->SetScale(0);
  PopIn(icon->object).Delay(0.2f);
}

void RewardPopUp::OnCloseButton() {
  PlayClick();
  Accept(false);
  is_Open = false;
  if (FlyAway())
    CallLater(&RewardPopUp::CloseLayer, kBurstSeconds);
  else
    CloseLayer();
}

bool RewardPopUp::FlyAway() {
  const Reward taken = std::exchange(reward, {});
  if (taken.kind == RewardKind::None || taken.kind == RewardKind::Hero ||
      taken.kind == RewardKind::Gear)
    return false;
  FlyHome(taken, icon->object);
  return true;
}

void RewardPopUp::CloseLayer() {
  UIBase::CloseLayer();
  if (is_levelUp) CallLater(&RewardPopUp::CelebrateLevel, kBackdropSeconds);
}

void RewardPopUp::CelebrateLevel() { InformationControler::_instence->RewardUpLevelAnim(); }
