#include "game/progression/InformationControler.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/object/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/effects/ExpParticControler.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/foundation/ui/UIDatamManager.h"
#include "game/menus/LayerControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/AchievementPropControl.h"
#include "game/progression/LevelReward.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/GetNewRole.h"
#include "game/rewards/Reward.h"
#include "game/rewards/RewardCell.h"

REGISTER(InformationControler, Component)

void InformationControler::Started() {
  ReadTextConfig::languageChanged.Add(this, &InformationControler::Fill);
}

void InformationControler::ShowThisLayer() { Show(!AwardsWait() && TasksWait()); }

// The gifts of one level are taken before the next ones show, however far the player is.
float InformationControler::Reached() {
  const PlayerSaveData& player = PlayerDataManage::_instance->_save_data;
  if (player._reward_level < player._user_level) return 100;
  const int need = ReadUserData::_instance->GetDataByLevel(player._user_level).Exp;
  return need > 0 ? std::min(100.f, 100.f * static_cast<float>(player._user_exp) /
                                        static_cast<float>(need))
                  : 0;
}

bool InformationControler::GiftsWait() const {
  const PlayerSaveData& player = PlayerDataManage::_instance->_save_data;
  for (const DataStruct::UserRewardData& gift :
       ReadUserData::_instance->GetDataByLevel(player._reward_level)._reward_list)
    if (Reached() >= static_cast<float>(gift._exp_pro) &&
        !player._reward_pro.Contains(gift._exp_pro))
      return true;
  return false;
}

void InformationControler::ShowGifts() {
  const int level = PlayerDataManage::_instance->_save_data._reward_level;
  const auto& row = ReadUserData::_instance->GetDataByLevel(level);
  level_from->SetText("LV" + std::to_string(level));
  level_to->SetText("LV" + std::to_string(level + 1));
  track->fill = (48 + 5.18f * Reached()) / 617;  // the bar begins left of the first gift's place
  for (int i = 0; i < static_cast<int>(gifts.size()); i++) {
    gifts[i]->object->Show(i < row._reward_list.Count());
    if (i < row._reward_list.Count()) gifts[i]->SetData(row._reward_list[i], Reached());
  }
}

void InformationControler::ShowLevelUp() {
  Fill();
  Sequence()
      .Append(ScaleTo(playerLevel->object, 1.3f, 0.2f))
      .Append(ScaleTo(playerLevel->object, 1.f, 0.2f));
}
