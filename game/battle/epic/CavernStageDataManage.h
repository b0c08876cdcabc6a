// The epic challenge: 60 difficulties of five levels, then an endless one; plays that refill by the
// clock; and a shop that takes medals and has new goods every two hours.
#pragma once
#include "engine/platform/WallClock.h"
#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/ReadCavernStageData.h"
#include "game/foundation/tables/RoleType.h"

struct CavernRewardRole {  // fragments of a hero, for medals
  int _index = 0;
  DataStruct::RoleType _type = DataStruct::RoleType::Role_MachineGun;
  bool _is_receive = false;
  int _number = 0;
  FIELDS(_index, _type, _is_receive, _number)
};

struct CavernSave {
  int _play_number = 3, _difficulty = 1, _level = 1;
  std::string _play_time;  // the midnight from which the next day counts
  bool _is_open = false;
  Map<int, bool> _reward_state;  // gem offers 1 to 4: bought
  List<CavernRewardRole> _reward_role_state;
  Map<int, bool> _tacticalGuide_state;
  std::string _update_time;       // when the shop has new goods
  std::string _update_play_time;  // from which the next play is counted
  bool _is_open_endless = false, _isshowad = false;
  int _endless_level_new = 0;  // checkpoint, a multiple of 30
  std::string OldDay;
  int CurPassTime = 0;
  FIELDS(_play_number, _difficulty, _level, _play_time, _is_open, _reward_state, _reward_role_state,
         _tacticalGuide_state, _update_time, _update_play_time, _is_open_endless, _isshowad,
         _endless_level_new, OldDay, CurPassTime)
};

inline constexpr int kGuidePrice = 200, kFragmentPrice = 30;  // medals, in its shop
struct GemsForMedals {
  int gems, medals;
};
inline constexpr GemsForMedals kGemOffers[] = {{10, 100}, {25, 350}, {60, 900}, {100, 2000}};
inline constexpr int kEpicLevels = 5, kEpicDifficulties = 60;  // of a run; in all
inline constexpr size_t kStreetsToEpic = 20;                   // won, they open it if no dig has

class CavernStageDataManage : public SavingManager<CavernSave> {
 public:
  using Span = std::chrono::milliseconds;
  static inline Ref<CavernStageDataManage> _instance;
  bool _is_up_level = false;  // a level was cleared in this run
  bool is_difficultUp = false;
  int _endless_level = 0;

  CavernStageDataManage();
  void Created() override { _instance = this; }
  void Started() override;
  void Update() override;
  using SavingManager::SaveData;
  void SaveData(int _endless_level_in, bool bReset);

  void BeginDay();  // if one began: its video brings a play again
  void OpenCavernStage();
  bool IsChallengeStage() const { return _save_data._is_open; }
  void StartPlay();
  void AddTime();
  void CavernLevelUp();
  void CavernDifficultyUp();
  void RewardByID(int id);
  void RewardTacticalGuideByID(int id);
  void RewardByType(int index);
  const DataStruct::CavernStageStruct& GetNowCavernData() const;

  // Seconds to the shop's new goods; below 0 once, when they have just come.
  double GetUpdateTime();
  Span GetUpdatePlayTime();  // to the next play
  Span ComputeTime() const;  // to the daily reset of the level
  void UpdateDateByNew();

 protected:
  void StartAnew() override { UpdateDateByNew(); }
  void Repair() override;
  void Complete(bool fromCloud) override;

 private:
  CavernRewardRole DrawHero() const;
};

inline CavernStageDataManage& Epic() { return *CavernStageDataManage::_instance; }
