#include "game/battle/hud/TaskStruct.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/battle/StageDataManage.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/progression/TaskDataManage.h"

using DataStruct::TaskType;

namespace {
constexpr float kNameWidth = 292;  // longer names end in dots
constexpr const char* kOpenColor = "#E0E2DA";
constexpr Color kDoneDots{0.38f, 0.8f, 0.09f, 1};
}  // namespace

std::vector<TaskStruct> TaskStruct::OfToday() {
  std::vector<TaskStruct> tasks;
  std::vector<int> now;
  if (StageDataManage::_instance) now = StageDataManage::_instance->_stage_task_list;
  for (const TaskSaveData& saved : TaskDataManage::_instance->_save_data)
    tasks.push_back({saved._task_id,
                     saved._target_number,
                     saved._number,
                     saved._type,
                     std::count(now.begin(), now.end(), saved._task_id) > 0,
                     {}});
  return tasks;
}

void TaskStruct::Show(SceneObject* line, const std::string& doneColor) {
  task_obj = line;
  line->Show(true);
  const bool isDone = IsDone();
  const bool isOneStep = _type == TaskType::Online_Time || _type == TaskType::Life_Time;
  const int now = isOneStep ? isDone : taskNow, target = isOneStep ? 1 : taskTarget;

  Text& name = *line->Child("任务名遮罩/任务名")->Get<Text>();
  name.SetText(fmt::format("<color={}>{}</color>", isDone ? doneColor : kOpenColor,
                           GetText("任务描述", fmt::format("任务{}描述", taskID))));
  Text& progress = *line->Child("任务完成进度")->Get<Text>();
  progress.SetText(
      isDone ? fmt::format("<color={}>[{}/{}]</color>", doneColor, now, target)
             : fmt::format("<color=#E0E2DA>[<color=#FF312D>{}</color>/{}]</color>", now, target));
  progress.object->Show(!isDone);
  SceneObject* dots = line->Child("三个点");
  dots->Show(name.PreferredWidth() >= kNameWidth);
  dots->Get<Graphic>()->color = isDone ? kDoneDots : ColorFrom(kOpenColor);
  line->Child("勾勾")->Show(isDone);
  line->Child("new")->Show(is_fighting_complete);
}
