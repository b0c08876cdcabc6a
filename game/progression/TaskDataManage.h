// The five tasks of the day. Whoever does something that a task can ask for reports it here.
#pragma once
#include <vector>

#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/ReadTaskData.h"
#include "game/rewards/Reward.h"

struct TaskSaveData {
  int _task_id = 0;
  DataStruct::TaskType _type{};
  int _target_number = 0;
  int _target_id = 0;  // a hero type; 0: whoever
  int _number = 0;
  bool _is_complete = false, _is_receive = false;
  int _task_icon = 1;  // who asks for it, 1 to 5
  FIELDS(_task_id, _type, _target_number, _target_id, _number, _is_complete, _is_receive,
         _task_icon)
  void ReceiveTask() const;  // pays it
};

class TaskDataManage : public SavingManager<List<TaskSaveData>> {
 public:
  static inline Ref<TaskDataManage> _instance;

  TaskDataManage();
  void Started() override;
  void CompleteTask(DataStruct::TaskType type, int number, int target_id, bool is_save);
  void ReceiveTask(int task_id);
  void PayFinished(List<Reward>& told);  // whatever he has not taken; adds what he got
  void UpdateByDay();                    // five new ones
  void AskForNoVideos();                 // there are none for him any more
  void AddTask(int task_id);
  std::string GetRemainingTime() const;  // to midnight

 protected:
  void StartAnew() override { UpdateByDay(); }
  void Repair() override;

 private:
  int NearestRow(const TaskSaveData& task) const;
};
