// Who marches on the tower: layer after layer without end, each with more elites and bosses than
// the one before. The next layer begins when the last enemy is dead; only the tower's fall ends the
// run.
#pragma once
#include "game/battle/MonsterManage.h"

class DefenseMonsterManage : public MonsterManage {
 public:
  void InitMonsterData(int stageId) override;
  bool IsDecided() const override;

  void SetCreateNumber();  // how many come in this layer
  Routine CreateMonster();
  Routine CreateEliteMonsterIEnum();
  Routine CreateBossMonsterIEnum();
  Routine NextLevel();  // once the last one is dead

 private:
  Routine SendInBatches(int& number, const Templates& kinds);
  void ShowLayer() const;
  void ClimbLayer();
};
