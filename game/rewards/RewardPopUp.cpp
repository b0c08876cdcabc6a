#include "game/rewards/RewardPopUp.h"

#include <optional>

#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIReadImage.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/GetChestBox.h"
#include "game/rewards/GetGoldDimondsControler.h"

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
const Spots kPortrait{{{4, -1}, {170, 144}}, {{-68, -81}, {42, 40}}};
const Spots kLargeChest{{{13, 5}, {178, 143}}, {{-65, -80}, {48, 39}}};

struct Face {  // what the card shows of a reward; what is left out stays as it was
  const Sprite* picture;
  int64_t amount, total;
  const Spots* spots = nullptr;
  const char *name = nullptr, *caption = nullptr;
};

int OwnedChests(int id) {
  int owned = 0;
  for (const ChestSaveData& chest : ChestDataManage::_instance->_save_data)
    owned += chest._chest_id == id;
  return owned;
}

bool IsLargeChest(int id) { return id == 1001 || id == 2001 || (id >= 4001 && id <= 4003); }

std::optional<Face> FaceOf(int type, int64_t number) {
  using enum AllResouresIcon;
  const PlayerDataManage& player = Player();
  const auto id = static_cast<int>(number);
  const auto picture = [id](AllResouresIcon kind) {
    return UIReadImage::ReadAllResourcesIcon(kind, id);
  };
  switch (type) {
    case RewardPopUp::Gold:
      return Face{picture(Gold), number, player.GetGoldNumber(), &kMoney, "@Gold", "@YourGold"};
    case RewardPopUp::Diamonds:
      return Face{picture(Diamond), number,  player.GetDiamondNumber(),
                  &kMoney,          "@Gems", "@YourGems"};
    case RewardPopUp::Shovels:
      return Face{picture(Mattock), number,    player.GetShovelNumber(),
                  &kShovel,         "@Shovel", "@YourShovel"};
    case RewardPopUp::Hero:
      return Face{UIReadImage::ReadUISprite("UI/RoleIcon/1", "UI/RoleIcon/1"), number, number};
    case RewardPopUp::Chest:
      return Face{picture(Box),     1,
                  OwnedChests(id),  IsLargeChest(id) ? &kLargeChest : &kChest,
                  "@TreasureChest", "@YourChet"};
    case RewardPopUp::Equipment:
      return Face{picture(RoleEq), 1, 1, &kMoney, "@Equip", "@YourEquip"};
    case RewardPopUp::Guides:
      return Face{picture(TacGuide), number,          player.GetTacticalGuideNumber(),
                  &kGuide,           "@AdvancedBook", "@YourAdvancedBook"};
  }
  return std::nullopt;
}

void Put(const Image& picture, const Spot& spot) {
  picture.object->SetLocalPosition(vec3(spot.place, 0));
  RectOf(*picture.object).SetSize(spot.size);
}
}  // namespace

void RewardPopUp::SetData(int newType, int64_t number, bool isUpLevel) {
  type = newType;
  reward_id = number;
  is_levelUp = isUpLevel;
  TextFontSize();
  const std::optional<Face> face = FaceOf(type, number);
  if (!face) return Warn("RewardPopUp", "there is no reward of type {}", type);
  icon->sprite = smallIconl->sprite = face->picture;
  shoveNumberText->object->Parent()->Show(true);
  shoveNumberText->SetText(AmountText(face->amount));
  smallIconText->SetText(AmountText(face->total));
  if (!face->spots) return;
  Put(*icon, face->spots->large);
  Put(*smallIconl, face->spots->small);
  shovelText->SetText(face->name);
  yourShovelText->SetText(face->caption);
}

void RewardPopUp::SetNewHero(DataStruct::RoleType hero, bool isUpLevel) {
  SetData(Hero, 1, isUpLevel);
  icon->sprite = UIDatamManager::_instance->GetRoleIcon(hero, UIDatamManager::Portrait);
  smallIconl->sprite = UIDatamManager::_instance->GetRoleIcon(hero, UIDatamManager::Head);
  Put(*icon, kPortrait.large);
  Put(*smallIconl, kPortrait.small);
  shovelText->SetText(UIDatamManager::GetRoleName(hero));
  yourShovelText->SetText(UIDatamManager::GetRoleOccupation(hero));
  smallIconText->SetText("@StickerNew");
  shoveNumberText->object->Parent()->Show(false);
}

void RewardPopUp::TextFontSize() {
  if (SpeaksChinese() || Speaks({English, Korean})) shovelText->fontSize = 53;
  if (Speaks({Japanese})) shovelText->fontSize = 45;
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
  FadeTo(Layermask, 0.8f, kBackdropSeconds).Then([this] { Accept(is_Open); });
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
  GetGoldDimondsControler& flights = *GetGoldDimondsControler::_instence;
  switch (type) {
    case Gold:
      flights.GetGold(icon->object, reward_id);
      return true;
    case Diamonds:
      flights.GetDimond(icon->object, reward_id);
      return true;
    case Shovels:
      flights.GetShovol(icon->object);
      return true;
    case Chest:
      GetChestBox::_instence->StartAnim(icon->object, static_cast<int>(reward_id));
      return true;
    case Guides:
      flights.GetTacticalGuide(icon->object);
      return true;
  }
  return false;
}

void RewardPopUp::CloseLayer() {
  UIBase::CloseLayer();
  if (is_levelUp) CallLater(&RewardPopUp::CelebrateLevel, kBackdropSeconds);
}

void RewardPopUp::CelebrateLevel() { InformationControler::_instence->ShowLevelUp(); }
