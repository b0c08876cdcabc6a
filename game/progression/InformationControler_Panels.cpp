// The lower half of the player's page: the tasks of the day and the achievements.
#include <fmt/format.h>

#include <algorithm>

#include "engine/object/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/LightSweep.h"
#include "game/foundation/ui/Refusal.h"
#include "game/profile/OfferOccasion.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/AchiveUnit.h"
#include "game/progression/InformationControler.h"
#include "game/progression/TastUnit.h"
#include "game/rewards/Reward.h"

namespace {
constexpr int kFreeRefreshes = 3, kRefreshPrice = 20;
constexpr size_t kRowsInView = 6;
constexpr float kNoticeRests = 0, kNoticeTop = 40;  // y
constexpr float kTurnsOver = 0.1f;                  // seconds from one row to the next

bool IsToClaim(const TaskSaveData& task) { return task._is_complete && !task._is_receive; }
bool IsToClaim(const AchievementSave& line) { return line._is_complete && !line._is_Receive; }

template <class Records>
bool IsAnyToClaim(const Records& records) {
  return std::ranges::any_of(records, [](const auto& record) { return IsToClaim(record); });
}

// Where a task stands in the list: a new hero first, then what can be claimed.
int RankOf(const TaskSaveData& task) {
  // Received tasks get 3 before their rewards are looked at, so a hero already taken does not stay
  // on top. An unfinished hero task gets 0 and stands above a finished one without a hero, which
  // gets 1.
  if (task._is_receive) return 3;
  const auto& rewards = ReadTaskData::_instance->GetDataByID(task._task_id)._reward_list;
  const bool bringsHero = std::ranges::any_of(rewards, [](const DataStruct::RewardData& reward) {
    return FromTask(reward).kind == RewardKind::Hero;
  });
  return bringsHero ? 0 : task._is_complete ? 1 : 2;
}

int RankOf(const AchievementSave& line) { return IsToClaim(line) ? 0 : !line._is_complete ? 1 : 2; }

template <class Records>
void SortByRank(Records& records) {
  // Equal ranks keep their order, so rows do not change places when a list is sorted again without
  // a change of state.
  std::stable_sort(records.begin(), records.end(),
                   [](const auto& a, const auto& b) { return RankOf(a) < RankOf(b); });
}

// The rows remember ids, not records, because the saved list can change while they are shown. null
// means that the id is no longer in it. The pointer leads into that list, so use it at once and do
// not keep it.
const TaskSaveData* TaskOf(int id) {
  const auto& tasks = TaskDataManage::_instance->_save_data;
  const auto found = std::ranges::find(tasks, id, &TaskSaveData::_task_id);
  return found == tasks.end() ? nullptr : &*found;
}

// As many rows as there are records: missing ones are made, the others hidden.
template <class Row>
void Fit(std::vector<Ref<Row>>& rows, SceneObject* model, size_t count) {
  // Rows are added but never removed: after 8 records, a list of 5 leaves rows 5 to 7 hidden for
  // later use. A row list can therefore be longer than its data, and loops that fill rows must
  // count the data.
  while (rows.size() < count)
    rows.push_back(World::Instantiate(model, model->Parent())->Get<Row>());
  for (size_t i = 0; i < rows.size(); i++) rows[i]->object->Show(i < count);
}
}  // namespace

// --------------------------------------------------------------------------------------- panels
void InformationControler::OnTaskButton() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::按钮_标签);
  if (is_task) return;
  ShowPanel(true);
  SetTaskData(false, false);
}

void InformationControler::OnAchiveButton() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::按钮_标签);
  if (!is_task) return;
  ShowPanel(false);
  SetAchiveData(true);
}

void InformationControler::ShowPanel(bool theTasks) {
  is_task = theTasks;
  taskObj->Show(theTasks);
  achiveObj->Show(!theTasks);
  (theTasks ? taskObj : achiveObj)->Below<ScrollView>()->SetPart(1);
  taskButton->Get<Image>()->SetSprite(theTasks ? "ui/button/cream" : "ui/button/dark");
  achiveButton->Get<Image>()->SetSprite(theTasks ? "ui/button/dark" : "ui/button/cream");
}

void InformationControler::GetTaskText() {
  for (TastUnit* row : taskunitList) row->GetText();
  for (AchiveUnit* row : achiveUnitList) row->GetText();
  UpdataTaskButton();
  ShowTimeLeft();
}

// ---------------------------------------------------------------------------------------- tasks
void InformationControler::SetTaskData(bool is_refresh, bool is_getRewardRefresh) {
  // The order is settled only here. After a claim the old ids stay, so a task that now ranks 3
  // keeps its row until the next full fill.
  if (!is_getRewardRefresh) {
    std::vector<TaskSaveData> tasks;
    for (const TaskSaveData& task : TaskDataManage::_instance->_save_data)
      if (task._is_complete || !task._is_receive) tasks.push_back(task);
    SortByRank(tasks);
    _taskDataList.clear();
    for (const TaskSaveData& task : tasks) _taskDataList.push_back(task._task_id);
  }
  Fit(taskunitList, taskUnitClone, _taskDataList.size());
  // On a refresh the rows keep their old tasks for now; TaskRefrushAnim gives each its new one in
  // turn.
  if (is_refresh) {
    StartRoutine(&InformationControler::TaskRefrushAnim);
  } else {
    ShowTasks();
    if (!is_getRewardRefresh) StartRoutine(&InformationControler::TaskComAnim);
  }
  UpdataTaskButton();
  ShowRedPoints();
}

void InformationControler::ShowTasks() {
  for (size_t i = 0; i < _taskDataList.size(); i++)
    if (const TaskSaveData* task = TaskOf(_taskDataList[i])) taskunitList[i]->SetData(*task);
}

// They come in from the left, the upper ones first.
Routine InformationControler::TaskComAnim() {
  // Coming in and turning over work on the same rows, so each routine stops the other first. With
  // 5 rows the last one sets out after 0.2 + 4 * 0.07 = 0.48 seconds.
  StopRoutine(&InformationControler::TaskRefrushAnim);
  for (TastUnit* row : taskunitList) row->ComPosition();
  co_await Seconds(0.2f);
  for (size_t i = 0; i < taskunitList.size(); i++) {
    taskunitList[i]->ComAnim();
    co_await Seconds(0.07f);
  }
}

Routine InformationControler::TaskRefrushAnim() {
  // A running UpdataThisLayer would fill all rows with the new tasks at once, before they turn
  // over. A pending SetRefewshButtonTrue would unlock the button too early.
  StopRoutine(&InformationControler::UpdataThisLayer);
  StopRoutine(&InformationControler::TaskComAnim);
  CancelCalls(&InformationControler::SatrtRefresh);
  CancelCalls(&InformationControler::SetRefewshButtonTrue);
  refreshButton->interactable = false;
  // Even if the rows are shown anew before all have turned over.
  const auto rows = static_cast<float>(_taskDataList.size());
  // Six rows give 6 * 0.1 + 0.2 = 0.8 seconds; SatrtRefresh then adds 0.5 before the button works
  // again, 1.3 in all. Being a call of its own, it still comes when TaskComAnim has stopped this
  // routine.
  CallLater(&InformationControler::SatrtRefresh, rows * kTurnsOver + 0.2f);
  for (size_t i = 0; i < _taskDataList.size(); i++) {
    if (const TaskSaveData* task = TaskOf(_taskDataList[i])) taskunitList[i]->RefreshAnim(*task);
    co_await Seconds(kTurnsOver);
  }
}

void InformationControler::SatrtRefresh() {
  // Stopping first keeps it at one loop, however often this is called.
  StopRoutine(&InformationControler::UpdataThisLayer);
  StartRoutine(&InformationControler::UpdataThisLayer);
  CallLater(&InformationControler::SetRefewshButtonTrue, 0.5f);
}

void InformationControler::SetRefewshButtonTrue() {
  refreshButton->interactable = true;
  UpdataTaskButton();
}

void InformationControler::ShowTimeLeft() {
  // The leading :: picks the free function; inside the class, GetText alone would mean the member
  // without arguments.
  refreshTimeText->SetText(::GetText("UI", "TaskRefTime") + "<color=#39ADFF>" +
                           TaskDataManage::_instance->GetRemainingTime() + "</color>");
}

Routine InformationControler::UpdataThisLayer() {
  // The loop has no end of its own; StopRefresh and TaskRefrushAnim stop it from outside. Until
  // the tasks have been filled once, the id list is empty, all_of is true and ShowTasks does
  // nothing.
  for (;;) {
    ShowTimeLeft();
    // A gift code may have brought other ones meanwhile.
    if (std::ranges::all_of(_taskDataList, [](int id) { return TaskOf(id) != nullptr; }))
      ShowTasks();
    else
      SetTaskData(false, false);
    if (!is_task) SetAchiveData(false);  // a task that is done, or a video, counts for some
    ShowRedPoints();
    co_await Seconds(2);
  }
}

void InformationControler::StopRefresh() {
  // A pending SatrtRefresh must go too, or it would start the loop again after the tab was left.
  CancelCalls(&InformationControler::SatrtRefresh);
  StopRoutine(&InformationControler::UpdataThisLayer);
  StopRoutine(&InformationControler::TaskComAnim);
  StopRoutine(&InformationControler::TaskRefrushAnim);
  for (TastUnit* row : taskunitList) row->StopLiuguangIE();
  for (AchiveUnit* row : achiveUnitList) row->StopLiuguangIE();
}

// -------------------------------------------------------------------------------------- refresh
void InformationControler::OnRefresh() {
  PlayBigClick();
  PlayerDataManage& player = Player();
  const int used = player._save_data._task_update_number;
  const bool canPay = player.GetDiamondNumber() >= kRefreshPrice;
  if (IsAnyToClaim(TaskDataManage::_instance->_save_data) && (used <= kFreeRefreshes || canPay))
    return Refuse("@NotReceived");
  if (used >= kFreeRefreshes && !canPay) {
    player.TriggerActivityWindows(occasion::GemsShort, occasion::kNoItem);
    return Refuse("@GemInadequate");
  }
  // With 0, 1 or 2 refreshes used the next one is free; with 3 used it costs 20 gems. The count
  // goes up before SetTaskData, because UpdataTaskButton reads it there for the label.
  if (used >= kFreeRefreshes) player.ChangeDiamond(-kRefreshPrice, true, true);
  player.AddTaskUpdateNumber();
  TaskDataManage::_instance->UpdateByDay();
  SetTaskData(true, false);
}

void InformationControler::Refuse(const std::string& reason) {
  refreshNoDimondsText->SetText(reason);
  ShowRefusal(refreshNoDimonds, kNoticeRests, kNoticeTop, 0.75f);
}

void InformationControler::UpdataTaskButton() {
  // One refresh used gives left = 2, and the label ends in [2]. From three used on, left is 0 or
  // less and the price takes its place.
  const int left = kFreeRefreshes - Player()._save_data._task_update_number;
  refreshTime->object->Show(left > 0);
  refreshTime->SetText(fmt::format("{}[{}]", ::GetText("UI", "Refresh"), left));
  dimondsRefreshNode->Show(left <= 0);
  refreshDimonds->SetText(std::to_string(kRefreshPrice));
}

// ----------------------------------------------------------------------------------- red points
bool InformationControler::MayRefreshFree() {
  // all_of also holds for an empty list, so having no tasks counts as having claimed them all.
  // With 3 refreshes used the answer is no in any case.
  return Player()._save_data._task_update_number < kFreeRefreshes &&
         std::ranges::all_of(TaskDataManage::_instance->_save_data, [](const TaskSaveData& task) {
           return task._is_complete && task._is_receive;
         });
}

bool InformationControler::TasksWait() const {
  return MayRefreshFree() || IsAnyToClaim(TaskDataManage::_instance->_save_data);
}

bool InformationControler::AwardsWait() const {
  return IsAnyToClaim(AchievementManager::_instance->_save_data);
}

void InformationControler::ShowRedPoints() {
  taskReadPoint->Show(TasksWait());
  achiveReadPoint->Show(AwardsWait());
  const bool isFree = MayRefreshFree();
  if (isFree)
    refreshButtonLiuguang->Run();
  else
    refreshButtonLiuguang->Stop();
  refreshRedPoint->Show(isFree);
}

// --------------------------------------------------------------------------------- achievements
void InformationControler::SetAchiveData(bool needComeAnim) {
  // This is a reference: the sort reorders the saved lines themselves, and row i then shows line
  // i.
  auto& lines = AchievementManager::_instance->_save_data;
  SortByRank(lines);
  Fit(achiveUnitList, achiveUnit, lines.size());
  for (size_t i = 0; i < lines.size(); i++) achiveUnitList[i]->SetData(lines[i]);
  if (needComeAnim) StartRoutine(&InformationControler::AchiveComeAnim);
  ShowRedPoints();
}

Routine InformationControler::AchiveComeAnim() {
  // At most the first six rows move, 0.05 seconds apart, so the sixth starts after 0.25. Rows
  // further down stay in place.
  const size_t count = std::min(kRowsInView, achiveUnitList.size());
  for (size_t i = 0; i < count; i++) achiveUnitList[i]->ComPosition();
  for (size_t i = 0; i < count; i++) {
    achiveUnitList[i]->ComAnim();
    co_await Seconds(0.05f);
  }
}
