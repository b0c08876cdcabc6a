#include "game/rewards/RewardPopUp.h"

#include "engine/content/Load.h"
#include "engine/platform/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ToolControler.h"
#include "game/foundation/UIDatamManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/GetChestBox.h"
#include "game/rewards/GetGoldDimondsControler.h"

REGISTER(RewardPopUp, UIBase)

namespace {
int OwnedChests(int id) {
  int owned = 0;
  for (const ChestSaveData& chest : ChestDataManage::_instance->_save_data)
    owned += chest._chest_id == id;
  return owned;
}
}  // namespace

void RewardPopUp::Accept(bool taps) {
  confirmButton->interactable = taps;
  if (Button* backdrop = Layermask->Get<Button>()) backdrop->interactable = taps;
}

void RewardPopUp::SetData(int type, int64_t number, bool isUpLevel) {
  const PlayerDataManage& player = *PlayerDataManage::_instance;
  const auto short_ = [](int64_t amount) {
    return ToolControler::UnitConversion(static_cast<float>(amount));
  };
  type_ = type;
  icon->object->SetScale(type == Hero ? 1.5f
                                      : 1.f);  // busts are photographed with room for their hats
  reward_id = number;
  is_levelUp = isUpLevel;
  std::string picture, amount = short_(number), total = amount, name, caption;
  switch (type) {
    case Gold:
      picture = "UI/公用/icon-gold", total = short_(player.GetGoldNumber()), name = "Gold",
      caption = "YourGold";
      break;
    case Diamonds:
      picture = "UI/公用/icon-dimond", total = short_(player.GetDiamondNumber()), name = "Gems",
      caption = "YourGems";
      break;
    case Shovels:
      picture = "UI/公用/icon-shovel", total = short_(player.GetShovelNumber()), name = "Shovel",
      caption = "YourShovel";
      break;
    case Hero:
      return ShowHero(static_cast<DataStruct::RoleType>(number));
    case Chest:
      picture = "UI/公用/宝箱/" + std::to_string(number), name = "TreasureChest",
      caption = "YourChet";
      amount = "1", total = std::to_string(OwnedChests(static_cast<int>(number)));
      break;
    case Equipment:
      picture = "UI/RoleEquipIcon/" + std::to_string(number), name = "Equip", caption = "YourEquip",
      amount = total = "1";
      break;
    case Guides:
      picture = "UI/公用/icon_战术指南", total = short_(player.GetTacticalGuideNumber()),
      name = "AdvancedBook", caption = "YourAdvancedBook";
      break;
    default:
      return Warn("RewardPopUp", "there is no reward of type {}", type);
  }
  icon->SetSprite(picture);
  smallIconl->SetSprite(picture);
  shoveNumberText->SetText(amount);
  smallIconText->SetText(total);
  if (name.empty()) return;
  shovelText->SetText("@" + name);
  yourShovelText->SetText("@" + caption);
}

void RewardPopUp::ShowHero(DataStruct::RoleType hero) {
  icon->sprite = smallIconl->sprite = UIDatamManager::_instance->GetRoleIcon(hero, 3);
  shovelText->SetText(UIDatamManager::GetRoleName(hero));
  yourShovelText->SetText("@StickerNew");
  shoveNumberText->SetText("");
  smallIconText->SetText("");
}

void RewardPopUp::OpenLayer() {
  is_Open = true;
  Accept(false);  // a tap that was meant for something else
  UIBase::OpenLayer();
  EffectSoundManager::PlaySingleMusic(EffectSoundType(122));
  CallLater([this] { Accept(true); }, 0.3f);
}

void RewardPopUp::OnCloseButton() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  Accept(false);
  is_Open = false;
  FlyAway();
}

void RewardPopUp::FlyAway() {
  GetGoldDimondsControler& flights = *GetGoldDimondsControler::_instence;
  switch (type_) {
    case Gold:
      flights.GetGold(icon->object, reward_id);
      break;
    case Diamonds:
      flights.GetDimond(icon->object, reward_id);
      break;
    case Shovels:
      flights.GetShovol(icon->object);
      break;
    case Chest:
      GetChestBox::_instence->StartAnim(icon->object, static_cast<int>(reward_id));
      break;
    case Guides:
      flights.GetTacticalGuide(icon->object);
      break;
    case Hero:
      flights.GetRoleFrag(icon->object, icon->sprite);
      break;
    default:
      return CloseLayer();
  }
  CallLater(&RewardPopUp::CloseLayer, 0.5f);
}

void RewardPopUp::CloseLayer() {
  UIBase::CloseLayer();
  if (is_levelUp)
    CallLater(
        [] {
          if (InformationControler::_instence) InformationControler::_instence->ShowLevelUp();
        },
        0.3f);
}
