// Survival: level after level of one chapter, ten in a run. The next one begins while the last
// zombies of the one before still walk; the run is won when the last level is beaten to its last
// zombie.
#pragma once
#include "game/battle/MonsterManage.h"
#include "game/foundation/tables/ReadSurviveStageData.h"

class SurviveMonsterManage : public MonsterManage {
 public:
  OPERATIONS(ShowGamingUI)

  void InitMonsterData(int stageId) override;
  void AddNormalMonster() override;
  void AddEliteMonster() override;
  void AddBOSSMonster() override;

  Routine CreateMonster();                              // the whole run
  void CountClearedLevel() override { _play_level++; }  // after the last: one past it
  void ShowGamingUI();                                  // announces the level
  int ShowSurviveLevel() const {
    return _play_level + _chapter_show_level;
  }  // counted over all chapters

  int _start_level = 1, _end_level = 30;
  int _max_role_number = 8;  // heroes who may still drop in

 private:
  const DataStruct::SurviveStageStruct& Row() const;
  void SetCreateNumber();
  void DrawLeaders();
  void DrawAirDrop();

  DataStruct::SurviveStageStruct _kinds;  // the row of the first level: who comes in the whole run
  int _chapter_show_level = 0;            // levels of the chapters before
};
