#include "game/progression/TastUnit.h"

#include <fmt/format.h>

#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/LightSweep.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/rewards/RewardCell.h"
#include "game/services/SdkHolder.h"

REGISTER(TastUnit, ProgressRow)

using DataStruct::TaskType;

void TastUnit::SetData(const TaskSaveData& task) {
  data = task;
  icon->SetSprite("UI/NpcIcon/任务npc头像" + std::to_string(task._task_icon));
  GetText();
  Show({task._number, task._target_number, task._is_complete, task._is_receive,
        task._type == TaskType::Online_Time || task._type == TaskType::Life_Time},
       ReadTaskData::_instance->GetDataByID(task._task_id)._reward_list);
}

void TastUnit::GetText() {
  taskName->SetText(::GetText("任务描述", fmt::format("任务{}描述", data._task_id)));
}

void TastUnit::RefreshAnim(const TaskSaveData& task) {
  Sequence().Append(MoveXTo(bgImage->object, 800, 0.3f)).Wait(0.07f).Call(this, [this, task] {
    SetData(task);
    ComAnim();
  });
}

void TastUnit::Pay() {
  TaskDataManage::_instance->ReceiveTask(data._task_id);
  PlayerDataManage& player = Player();
  player._save_data.Complete_Task++;
  player.SaveData(false);
  SdkHolder::LogEvent(SdkEventName::Task_Complete,
                      {{"GetTastReward", std::to_string(player._save_data.Complete_Task)}});
}

void TastUnit::Refill() { InformationControler::_instence->SetTaskData(false, true); }
