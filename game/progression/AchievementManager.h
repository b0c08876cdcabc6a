// Long goals in levels: each line keeps one total that its levels ask more and more of.
#pragma once
#include <vector>

#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/ReadAchievementData.h"
#include "game/foundation/tables/RoleType.h"

struct AchievementSave {
  DataStruct::AchievementType _type{};
  int _level = 1;
  int _target_id = 0;
  int _need_number = 0;
  int _complete_number = 0;
  bool _is_Receive = false, _is_complete = false;
  FIELDS(_type, _level, _target_id, _need_number, _complete_number, _is_Receive, _is_complete)
  void ReceiveAchievementReward();  // pays the level and goes on to the next
  void GoOn();                      // the last level stays
};

class AchievementManager : public SavingManager<List<AchievementSave>> {
 public:
  using AchievementType = DataStruct::AchievementType;
  static inline Ref<AchievementManager> _instance;

  AchievementManager();
  void Started() override;
  void CompleteAchievementByType(AchievementType type, int number, int target_id, bool is_save);
  void ReceiveReward(AchievementType type, int target_id);
  void InitAchievement();
  void UpdateAchievement();                                // lines that are new in the table
  std::vector<DataStruct::RoleType> HeroesToTake() const;  // who wait with an award

 protected:
  void StartAnew() override { InitAchievement(); }
  void Repair() override;
  void Complete(bool) override { UpdateAchievement(); }
};
