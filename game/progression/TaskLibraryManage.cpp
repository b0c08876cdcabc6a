/*
 * Picks up to five tasks for a player, at most one from each library and none that he could not
 * finish. GetNewTask draws a library by weight, then a task inside it, and lets Suits turn down
 * what does not fit his level, heroes or ads. A library gains weight with every draw that passes
 * it over; these counts are the saved state, and they move on each call, whatever the caller does
 * with the tasks. When the draws do not fill the list, the tables are walked in order.
 */
#include "game/progression/TaskLibraryManage.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Log.h"
#include "game/foundation/tables/DrawByWeight.h"
#include "game/foundation/tables/ReadTaskData.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/services/SdkHolder.h"

REGISTER(TaskLibraryManage, Component)

TaskLibraryManage::TaskLibraryManage() : SavingManager("TaskLibraryManage.json") {}

using DataStruct::TaskStaticStruct;
using DataStruct::TaskType;

namespace {
constexpr const char* kTaskLibrary = "TaskLibraryManage";
constexpr size_t kTasks = 5;
constexpr int kTries = 1000;

bool IsForOneHero(const TaskStaticStruct& task) {
  return task.Type == TaskType::Role_Kill_Monster || task.Type == TaskType::One_Role_Up_level;
}

const RolesDataSave* HeroOf(const TaskStaticStruct& task) {
  return RolesDataManage::_instance->GetRoleDataByType(
      static_cast<DataStruct::RoleType>(task.TaskTarget));
}

// That a hero can still gain, or all heroes together (0).
int64_t LevelsLeft(int hero) {
  // Pairs compare rank first and then level, and the step at the hero's own place still counts.
  // For a hero at rank 2, level 5, the steps (2, 5) and (3, 1) count and (1, 9) does not. Heroes
  // at level 0 add nothing.
  const auto& steps = ReadRolesData::_instance->RolesDataList;
  return std::ranges::count_if(steps, [hero](const DataStruct::RolesStruct& step) {
    if (step.LevelState != DataStruct::Role_UP_Type::UP_Level ||
        (hero != 0 && static_cast<int>(step.Type) != hero))
      return false;
    const RolesDataSave* saved = RolesDataManage::_instance->GetRoleDataByType(step.Type);
    return saved && saved->_role_level > 0 &&
           std::pair(step.Rank, step.Level) >= std::pair(saved->_role_rank, saved->_role_level);
  });
}

bool Suits(const TaskStaticStruct& task) {
  if (task.ID == 0 || task.Level > PlayerDataManage::_instance->_save_data._task_level)
    return false;
  if (IsForOneHero(task)) {
    const RolesDataSave* hero = HeroOf(task);
    // A hero without a level is not there to play with. One at level 48 or more with rank 1 is
    // left out as well, also for tasks that only ask for kills.
    if (!hero || hero->_role_level <= 0 || (hero->_role_level >= 48 && hero->_role_rank == 1))
      return false;
  }
  if (task.Type == TaskType::Look_Ads && SdkHolder::HasNoAdReward()) return false;
  const bool asksForLevels =
      task.Type == TaskType::Role_Up_level || task.Type == TaskType::One_Role_Up_level;
  // A task for three levels is refused when only two are left to gain, since it could never be
  // finished.
  if (asksForLevels && LevelsLeft(task.TaskTarget) < task.TaskNumber) return false;
  // A reward of type 6 carries a hero in _number. The task is refused if he is already unlocked.
  return std::none_of(task._reward_list.begin(), task._reward_list.end(), [&](const auto& reward) {
    return reward._type == 6 && RolesDataManage::_instance->IsRoleUnLock(
                                    static_cast<DataStruct::RoleType>(reward._number));
  });
}

// What the tables name and do not have: such tasks never come up.
void ReportGaps() {
  for (const auto& library : ReadTaskLibraryData::_instance->TaskDataList)
    for (const auto& [id, weight] : library._task_list) {
      const TaskStaticStruct& task = ReadTaskData::_instance->GetDataByID(id);
      if (task.ID == 0)
        Error(kTaskLibrary, "library {} names task {}, which does not exist", library.ID, id);
      else if (IsForOneHero(task) && !HeroOf(task))
        Error(kTaskLibrary, "task {} is for hero {}, who does not exist", id, task.TaskTarget);
    }
}

bool Contains(const std::vector<int>& ids, int id) {
  return std::find(ids.begin(), ids.end(), id) != ids.end();
}
}  // namespace

void TaskLibraryManage::Repair() {
  KeepKnown(_save_data, unknown_, &TaskLibrarySave::_task_library, [](int id) {
    return std::ranges::count(ReadTaskLibraryData::_instance->TaskDataList, id,
                              &DataStruct::TaskLibraryStruct::ID) > 0;
  });
  // DrawLibrary multiplies this count by Add_Weight, so a huge number in the save would let one
  // library crowd out the others.
  for (auto& [id, passed] : _save_data._task_library) passed = std::min(passed, kMostPasses);
}

std::vector<int> TaskLibraryManage::GetNewTask() {
  std::vector<int> tasks, libraries;
  const auto take = [&](int library, int task) {
    // Tasks are compared as well as libraries, because two libraries may name the same task. A
    // task id of 0, from a draw without result, is expected to fail in Suits.
    if (Contains(libraries, library) || Contains(tasks, task) ||
        !Suits(ReadTaskData::_instance->GetDataByID(task)))
      return;
    libraries.push_back(library);
    tasks.push_back(task);
  };
  // The limit is needed because a draw can fail without end, for instance when no library left has
  // a task that suits.
  for (int i = 0; i < kTries && tasks.size() < kTasks; i++) {
    const int library = DrawLibrary();
    if (library != 0 && !Contains(libraries, library)) take(library, GetTaskIDByID(library));
  }
  // Bad luck or a small table: what is left in the order of the libraries.
  for (const auto& library : ReadTaskLibraryData::_instance->TaskDataList)
    for (const auto& task : library._task_list)
      if (tasks.size() < kTasks) take(library.ID, task._task_id);
  ReportGaps();
  if (tasks.size() < kTasks) Warn(kTaskLibrary, "only {} tasks suit the player", tasks.size());
  // The tasks are not part of this save; it keeps the counts that DrawLibrary has moved.
  SaveData(false);
  return tasks;
}

int TaskLibraryManage::DrawLibrary() {
  const auto& rows = ReadTaskLibraryData::_instance->TaskDataList;
  std::vector<int> weights;
  // With Weight 10 and Add_Weight 5, a library passed over three times weighs 25, and 10 again
  // once it was drawn.
  for (const auto& row : rows)
    weights.push_back(row.Weight + row.Add_Weight * _save_data._task_library[row.ID]);
  const int chosen = DrawByWeight(weights);
  if (chosen < 0) return 0;
  // This happens at the draw, before anyone knows whether the library yields a task. One that is
  // turned down afterwards starts again from 0 all the same.
  for (auto& [id, passed] : _save_data._task_library)
    passed = id == rows[chosen].ID ? 0 : passed + 1;
  return rows[chosen].ID;
}

int TaskLibraryManage::GetTaskIDByID(int library_id) const {
  const auto& tasks = ReadTaskLibraryData::_instance->GetDataByID(library_id)._task_list;
  std::vector<int> weights;
  for (const auto& task : tasks) weights.push_back(task._weight);
  // The index returned belongs to weights, which has one entry for each task in the same order;
  // skipping a task above would shift it.
  const int chosen = DrawByWeight(weights);
  return chosen < 0 ? 0 : tasks[chosen]._task_id;
}
