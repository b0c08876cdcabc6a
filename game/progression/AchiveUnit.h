// An achievement in its list: always the level that is to be reached next.
#pragma once
#include "game/progression/AchievementManager.h"
#include "game/progression/ProgressRow.h"

class AchiveUnit : public ProgressRow {
 public:
  void SetData(const AchievementSave& line);
  void GetText() override;

 protected:
  void Pay() override;
  void Refill() override;

 private:
  AchievementSave data;
};
