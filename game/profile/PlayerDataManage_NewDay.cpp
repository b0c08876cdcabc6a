// What begins anew with the day, in this order.
#include "game/battle/survival/SurviveStageDataManage.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/ItemLibraryManage.h"
#include "game/store/ScoreManager.h"
#include "game/store/ShopDataManage.h"

void PlayerDataManage::UpdatePlayer() {
  isDayBeginning = false;  // from here on all of it is saved together
  PlayerSaveData& p = _save_data;
  constexpr int kDaysKept = 30;
  p._begun_days.Add(p._sign_day);
  if (p._begun_days.Count() > kDaysKept) p._begun_days.RemoveAt(0);
  p._task_update_number = 0;
  p.Day_Reward = p.Complete_Task = p.Used_Shovl = p.Used_Ten_Shovl = p.Level_Reward = 0;
  p.Play_Survive = p.Play_Cavern = p.Play_DEFENSE = p.Touch_loading_level = 0;
  SaveData(false);
  const auto begin = [](auto& manager) {
    if (manager) manager->UpdateByDay();
  };
  begin(ShopDataManage::_instance);
  begin(SurviveStageDataManage::_instance);
  begin(TaskDataManage::_instance);
  begin(ChestDataManage::_instance);
  begin(ItemLibraryManage::_instance);
  begin(ScoreManager::_instance);
  if (PlayerConfig* config = PlayerConfig::_instance) {
    config->UpdateAirdropNumberByDay();
    config->UpdataVipOpen();
  }
}
