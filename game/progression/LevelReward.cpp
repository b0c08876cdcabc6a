#include "game/progression/LevelReward.h"

#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/foundation/ui/Icons.h"
#include "game/foundation/ui/UIDatamManager.h"
#include "game/menus/heroes/SkillEqControl.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/rewards/RewardPopUp.h"

REGISTER(LevelReward, Component)

namespace {
// As the table counts them; the card counts heroes before chests.
enum Gift { Gold = 1, Gems, Shovels, Chest, Hero, Equipment, Guides };

std::string PictureOf(const DataStruct::RewardData& gift) {
  switch (gift._type) {
    case Gold:
      return icons::kGold;
    case Gems:
      return icons::kGems;
    case Shovels:
      return icons::kShovel;
    case Chest:
      return icons::Chest(gift._number);
    case Equipment:
      return icons::Gear(gift._number);
    default:
      return icons::kRulebook;
  }
}
}  // namespace

void LevelReward::SetData(const DataStruct::UserRewardData& gift, float reached) {
  data_ = gift;
  const bool isTaken = PlayerDataManage::_instance->_save_data._reward_pro.Contains(gift._exp_pro),
             isReached = reached >= static_cast<float>(gift._exp_pro);
  waits_ = isReached && !isTaken;
  object->SetLocalPosition(
      {5.18f * static_cast<float>(gift._exp_pro) - 260, object->LocalPosition().y, 0});
  cell->SetSprite(waits_ ? "ui/cell/done" : isTaken ? "ui/cell/common" : "ui/cell/rare");
  if (gift._data._type == Hero)
    icon->sprite = UIDatamManager::_instance->GetRoleIcon(
        static_cast<DataStruct::RoleType>(gift._data._number), UIDatamManager::Head);
  else
    icon->SetSprite(PictureOf(gift._data));
  stem->color = isReached ? ColorFrom("#FFC02B") : ColorFrom("#0A2A34");
  percent->SetText(gift._exp_pro < 100 ? std::to_string(gift._exp_pro) + "%" : "");
  taken->Show(isTaken);
  StopTweens(cell->object);
  cell->object->SetScale(1);
  if (waits_) Breathe(cell->object);
}

void LevelReward::GetRewardButton() {
  if (!waits_) return;
  waits_ = false;
  PlayBigClick();
  PlayerDataManage& player = *PlayerDataManage::_instance;
  const int level = player._save_data._reward_level;
  player.RewardUserData(level, data_._exp_pro);
  const DataStruct::RewardData& gift = data_._data;
  const bool isUpLevel = player._save_data._reward_level > level;
  const int number = static_cast<int>(gift._number);
  if (gift._type == Equipment && ReadRolesData::_instance->GetIsSkillEq(number)) {
    SkillEqControl::_instance->OpenSkillEqPlane(number, isUpLevel);
  } else {
    RewardPopUp& card = *RewardPopUp::_instence;
    if (gift._type == Hero)
      card.SetNewHero(static_cast<DataStruct::RoleType>(number), isUpLevel);
    else
      card.SetData(gift._type == Chest ? RewardPopUp::Chest : gift._type, gift._number, isUpLevel);
    card.OpenLayer();
  }
  InformationControler::_instence->ShowGifts();
}
