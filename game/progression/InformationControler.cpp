#include "game/progression/InformationControler.h"

#include <algorithm>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/LightSweep.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/LevelReward.h"

REGISTER(InformationControler, Component)

namespace {
// The gifts of one level are taken before the next ones show, however far the player is.
int TrackLevel() {
  const PlayerSaveData& player = Player()._save_data;
  return std::min(player._reward_level, player._user_level);
}

float TrackFraction() {
  const PlayerSaveData& player = Player()._save_data;
  if (player._reward_level < player._user_level) return 1;
  const int need = ReadUserData::_instance->GetDataByLevel(TrackLevel()).Exp;
  return need > 0 ? static_cast<float>(player._user_exp) / static_cast<float>(need) : 0;
}
}  // namespace

void InformationControler::Started() {
  ReadTextConfig::languageChanged.Add(this, &InformationControler::GetText);
  Player().moneyChanged.Add(this, &InformationControler::UpdataTaskButton);
}

void InformationControler::ShowThisLayer() {
  ShowPanel(false);
  SetData();
  CallLater(&InformationControler::SatrtRefresh, 0.2f);
}

void InformationControler::SetData() {
  SetInformationData(false);
  SetAchiveData(true);
}

void InformationControler::GetText() { GetTaskText(); }

void InformationControler::SetInformationData(bool is_getTaskReward) {
  playerLevel->SetText("LV" + std::to_string(Player()._save_data._user_level));
  SetRewardListData(is_getTaskReward);
}

void InformationControler::SetRewardListData(bool is_getTaskReward) {
  const int level = Player()._save_data._reward_level;
  level_from->SetText("LV" + std::to_string(level));
  level_to->SetText("LV" + std::to_string(level + 1));
  expPro = TrackFraction();
  const auto& row = ReadUserData::_instance->GetDataByLevel(TrackLevel());
  for (int i = 0; i < static_cast<int>(gifts.size()); i++) {
    gifts[i]->object->Show(i < row._reward_list.Count());
    if (i < row._reward_list.Count()) gifts[i]->SetData(row._reward_list[i], 100 * expPro);
  }
  if (!is_getTaskReward)
    track->fill = (48 + 518 * std::min(1.f, expPro)) / 617;  // it begins left of the first gift
}

void InformationControler::StartRefreshExpIE(float /*pro*/) { SetInformationData(false); }

void InformationControler::RewardUpLevelAnim() {
  SetInformationData(false);
  Sequence()
      .Append(ScaleTo(playerLevel->object, 1.3f, 0.2f))
      .Append(ScaleTo(playerLevel->object, 1.f, 0.2f));
}

bool InformationControler::GiftsWait() const {
  const float reached = 100 * TrackFraction();
  for (const DataStruct::UserRewardData& gift :
       ReadUserData::_instance->GetDataByLevel(TrackLevel())._reward_list)
    if (reached >= static_cast<float>(gift._exp_pro) &&
        !Player()._save_data._reward_pro.Contains(gift._exp_pro))
      return true;
  return false;
}
