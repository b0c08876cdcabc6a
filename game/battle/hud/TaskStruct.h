// A task of the day as a line of the pause card or the result screen.
#pragma once
#include <string>
#include <vector>

#include "engine/object/Ref.h"
#include "game/foundation/tables/ReadTaskData.h"

class SceneObject;

struct TaskStruct {
  int taskID = 0;
  int taskTarget = 0, taskNow = 0;
  DataStruct::TaskType _type{};
  bool is_fighting_complete = false;  // in this battle
  Ref<SceneObject> task_obj;

  bool IsDone() const { return taskNow >= taskTarget; }
  static std::vector<TaskStruct> OfToday();
  void Show(SceneObject* line, const std::string& doneColor);  // times count as one step
};
