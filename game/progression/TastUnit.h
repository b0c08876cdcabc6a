// A task of the day in its list.
#pragma once
#include "game/progression/ProgressRow.h"
#include "game/progression/TaskDataManage.h"

class TastUnit : public ProgressRow {
 public:
  void SetData(const TaskSaveData& task);
  void GetText() override;
  void RefreshAnim(const TaskSaveData& task);  // slides out and comes back as that one

 protected:
  void Pay() override;
  void Refill() override;

 private:
  TaskSaveData data;
};
