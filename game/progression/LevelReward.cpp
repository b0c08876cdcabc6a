#include "game/progression/LevelReward.h"

#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/menus/heroes/SkillEqControl.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/rewards/Reward.h"
#include "game/rewards/RewardPopUp.h"

REGISTER(LevelReward, Component)

void LevelReward::SetData(const DataStruct::UserRewardData& gift, float reached) {
  data_ = gift;
  const bool isTaken = PlayerDataManage::_instance->_save_data._reward_pro.Contains(gift._exp_pro),
             isReached = reached >= static_cast<float>(gift._exp_pro);
  waits_ = isReached && !isTaken;
  object->SetLocalPosition(
      {5.18f * static_cast<float>(gift._exp_pro) - 260, object->LocalPosition().y, 0});
  cell->SetSprite(waits_ ? "ui/cell/done" : isTaken ? "ui/cell/common" : "ui/cell/rare");
  icon->sprite = PictureOf(FromLevel(gift._data), true);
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
  const Reward gift = FromLevel(data_._data);
  const bool isUpLevel = player._save_data._reward_level > level;
  if (gift.kind == RewardKind::Gear && ReadRolesData::_instance->GetIsSkillEq(gift.id)) {
    SkillEqControl::_instance->OpenSkillEqPlane(gift.id, isUpLevel);
  } else {
    RewardPopUp::_instence->SetData(gift, isUpLevel);
    RewardPopUp::_instence->OpenLayer();
  }
  InformationControler::_instence->SetRewardListData(false);
}
