// The epic challenge: five levels, each bigger than the one before, with a boss at the end. The
// next begins when nobody is left of the one before. Who has beaten all difficulties fights on
// without end; every thirtieth level of that is where later runs begin.
#pragma once
#include "game/battle/MonsterManage.h"
#include "game/foundation/tables/ReadCavernStageData.h"

class CavernMonsterManage : public MonsterManage {
 public:
  void InitMonsterData(int stageId) override;
  void AddNormalMonster() override;
  void AddEliteMonster() override;
  void AddBOSSMonster() override;

  void SetCreateNumber();   // who comes in this level
  Routine CreateMonster();  // the whole run
  void CountClearedLevel() override;

  int _max_number_d = 9;  // heroes who may still drop in during an endless run

 private:
  const DataStruct::CavernStageStruct& Row() const;
  void BeginEndless();
  bool NextLevel();  // no: it was the last one
  void NextEndlessLevel();
  void ShowLevel() const;

  bool isEndless_ = false;
};
