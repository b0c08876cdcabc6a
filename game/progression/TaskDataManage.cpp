/*
 * Holds the tasks of the day, counts what the player does towards them, and pays those that are
 * finished. TaskLibraryManage picks the tasks and AddTask copies their goals from the table into
 * the save, where CompleteTask compares against them. A task goes from counting to _is_complete to
 * _is_receive, and is paid only on the last step. The pay itself is not saved but read from the
 * table by id, which is why Repair makes sure that every id kept has a row.
 */
#include "game/progression/TaskDataManage.h"

#include <algorithm>
#include <cstdlib>
#include <tuple>

#include "engine/platform/WallClock.h"
#include "engine/time/Chance.h"
#include "game/battle/StageDataManage.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/TaskLibraryManage.h"

REGISTER(TaskDataManage, Component)

TaskDataManage::TaskDataManage() : SavingManager("TaskDataManage.json") {}

using DataStruct::TaskType;

namespace {
constexpr int kAskers = 5;
}

void TaskSaveData::ReceiveTask() const {
  for (const auto& reward : ReadTaskData::_instance->GetDataByID(_task_id)._reward_list)
    Grant(FromTask(reward));
}

void TaskDataManage::Started() {
  _instance = this;
  LoadingData();
}

void TaskDataManage::Repair() {
  const auto& rows = ReadTaskData::_instance->TaskDataList;
  // Finished, unpaid tasks get a new row before the filter below would drop them. This also comes
  // before the types are refreshed, as NearestRow compares the saved type and target. An empty
  // table gives id 0, which the filter then removes.
  for (TaskSaveData& task : _save_data)
    if (task._is_complete && !task._is_receive && !rows.Contains(task._task_id))
      task._task_id = NearestRow(task);
  KeepIf(_save_data, [&](const TaskSaveData& task) { return rows.Contains(task._task_id); });
  for (TaskSaveData& task : _save_data) {
    const auto& row = ReadTaskData::_instance->GetDataByID(task._task_id);
    task._type = row.Type;
    task._target_number = row.TaskNumber;
    task._target_id = row.TaskTarget;
    task._task_icon = std::clamp(task._task_icon, 1, kAskers);
    // If the table now asks for more, say 10 where 5 were enough, a finished task still shows a
    // full count.
    if (task._is_complete) task._number = std::max(task._number, task._target_number);
  }
}

// A task that is finished pays also when its row is gone: as the one that is most like it and not
// there yet.
int TaskDataManage::NearestRow(const TaskSaveData& task) const {
  // The tuple is compared from the left, and false is less than true: a row not yet in the list
  // wins, then the same type, then the same target, and the distance of the ids decides last. For
  // task 12, row 10 of its type and target beats row 13 of another type.
  const auto distance = [&](const auto& entry) {
    const auto& [id, row] = entry;
    const bool isThere = std::ranges::count(_save_data, id, &TaskSaveData::_task_id) > 0;
    return std::tuple(isThere, row.Type != task._type, row.TaskTarget != task._target_id,
                      std::abs(id - task._task_id));
  };
  const auto& rows = ReadTaskData::_instance->TaskDataList;
  return rows.empty() ? 0 : std::ranges::min_element(rows, {}, distance)->first;
}

void TaskDataManage::CompleteTask(TaskType type, int number, int target_id, bool is_save) {
  bool counted = false;
  for (size_t i = 0; i < _save_data.size(); i++) {
    TaskSaveData& task = _save_data[i];
    // Targets must be equal: a report for hero 3 does not count for a task whose target is 0.
    if (task._type != type || task._target_id != target_id || task._is_complete) continue;
    counted = true;
    task._number += number;
    if (task._number < task._target_number) continue;
    // Set before the call below, which walks the same list: a Task_Complete task that has just
    // finished is skipped there and cannot count itself.
    task._is_complete = true;
    const int id = task._task_id;
    CompleteTask(TaskType::Task_Complete, 1, 0, is_save);  // there may be a task to complete tasks
    if (StageDataManage::_instance) StageDataManage::_instance->_stage_task_list.push_back(id);
    if (AchievementManager::_instance)
      AchievementManager::_instance->CompleteAchievementByType(
          DataStruct::AchievementType::Task_Complete, 1, 0, is_save);
  }
  if (counted && is_save) SaveData(false);
}

void TaskDataManage::ReceiveTask(int task_id) {
  for (TaskSaveData& task : _save_data) {
    if (task._task_id != task_id || !task._is_complete || task._is_receive) continue;
    // Marked before it is paid, so that a further call for the same task finds it taken.
    task._is_receive = true;
    task.ReceiveTask();
    SaveData(false);
  }
}

void TaskDataManage::PayFinished(List<Reward>& told) {
  // A copy, because ReceiveTask changes the list while this loop runs.
  for (const TaskSaveData& task : std::vector(_save_data.Items())) {
    if (!task._is_complete || task._is_receive) continue;
    for (const auto& row : ReadTaskData::_instance->GetDataByID(task._task_id)._reward_list) {
      // Worked out before ReceiveTask pays: once a new hero is granted, ForPlayer would tell of
      // cards instead. This only fills the list to be shown, where 100 and 50 of one kind and id
      // become a single 150.
      Reward reward = ForPlayer(FromTask(row));
      if (reward.kind == RewardKind::Experience) reward.amount = Player().ExpFrom(reward.amount);
      if (reward.amount == 0) continue;
      const auto known = std::ranges::find_if(
          told, [&](const Reward& one) { return one.kind == reward.kind && one.id == reward.id; });
      if (known == told.end())
        told.Add(reward);
      else
        known->amount += reward.amount;
    }
    ReceiveTask(task._task_id);
  }
}

void TaskDataManage::UpdateByDay() {
  // Finished tasks that were not claimed go too; PayFinished has to run first if they are to be
  // paid.
  _save_data.clear();
  for (int task : TaskLibraryManage::_instance->GetNewTask()) AddTask(task);
  SaveData(false);
}

void TaskDataManage::AskForNoVideos() {
  const size_t before = _save_data.size();
  KeepIf(_save_data, [](const TaskSaveData& task) {
    return task._type != TaskType::Look_Ads || task._is_complete;
  });
  if (_save_data.size() == before) return;
  // A whole new set is drawn, but only the first task of a type not yet in the list is used. If
  // there is none, the list stays shorter.
  for (const int id : TaskLibraryManage::_instance->GetNewTask()) {
    const TaskType type = ReadTaskData::_instance->GetDataByID(id).Type;
    if (std::ranges::count(_save_data, type, &TaskSaveData::_type) > 0) continue;
    AddTask(id);
    break;
  }
  SaveData(false);
}

void TaskDataManage::AddTask(int task_id) {
  const auto& row = ReadTaskData::_instance->GetDataByID(task_id);
  // The values follow the order of the fields in TaskSaveData; a field put in between there has to
  // be added here as well.
  _save_data.Add({row.ID, row.Type, row.TaskNumber, row.TaskTarget, 0, false, false,
                  Chance::Int(1, kAskers + 1)});
}

std::string TaskDataManage::GetRemainingTime() const {
  // Rounded up: 3 hours, 4 minutes and 10 seconds are 185 minutes and read 3h5min, and the last
  // seconds of the day still show one minute.
  const auto left = std::chrono::ceil<std::chrono::minutes>(EndOfToday() - UtcNow()).count();
  return " " + std::to_string(left / 60) + "h" + std::to_string(left % 60) + "min";
}
