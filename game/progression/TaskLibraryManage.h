// Draws the day's tasks from libraries; one that has not come up for a while grows likelier.
#pragma once
#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/ReadTaskLibraryData.h"

struct TaskLibrarySave {
  Map<int, int> _task_library;  // draws since each library was last chosen
  FIELDS(_task_library)
};

class TaskLibraryManage : public SavingManager<TaskLibrarySave> {
 public:
  static inline Ref<TaskLibraryManage> _instance;

  TaskLibraryManage();
  void Created() override { _instance = this; }
  void Started() override { LoadingData(); }
  std::vector<int> GetNewTask();  // five, if the libraries hold so many for this player
  int GetTaskIDByID(int library_id) const;

 protected:
  void Repair() override;

 private:
  int DrawLibrary();  // 0: there is none. Without saving: a day may take a thousand draws
};
