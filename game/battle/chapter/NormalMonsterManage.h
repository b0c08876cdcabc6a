// The street of a chapter: wave after wave climbs out around the squad, one of each kind a tick.
// When the last wave is out, the last ones hurry up and are pointed at; none left is the victory.
#pragma once
#include "game/battle/MonsterManage.h"
#include "game/foundation/tables/ReadStageStaticData.h"

class NormalMonsterManage : public MonsterManage {
 public:
  OPERATIONS(GameVictory, ShowLayer, ShowMonsterTip)

  void InitMonsterData(int stageId) override;
  void AddNormalMonster() override;
  void AddEliteMonster() override;
  void AddBOSSMonster() override;
  void StarGame() override;  // once a battle
  void CreateNormalMonster() override;
  void CreateEliteMonster() override;
  void CreateBossMonster() override;
  void CreateJumpMonster() override;
  void MonsterDeath() override;

  Routine CreateMonster();
  Routine IsGameOver();
  void GameVictory();
  void ShowLayer();
  void ShowMonsterTip();

 private:
  void TakeWave();
  void ShowWaves() const;
  const Ref<SceneObject>& BossInTurn(int number) const;  // from 0
  bool IsTutorialDone() const;
  SceneObject* Create(const Templates& kinds, std::optional<vec3> place);
  void HurryAll(int pace);

  DataStruct::StageStaticStruct _stage_data;
  int _bosses_sent = 0;
  Templates _create_n_monster;        // of this wave
  std::vector<int> _show_monster_id;  // models that introduce themselves
};
