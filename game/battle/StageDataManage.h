// The running battle: what was killed and collected, and what of it the player takes home. There is
// one in each stage scene; it also sets view, music, weather and the spawner of the mode.
//   StageDataManage.cpp         the start, kills and loot
//   StageDataManage_Reward.cpp  the end: what is shown and what is granted
#pragma once
#include <map>
#include <vector>

#include "engine/object/Component.h"
#include "game/foundation/BattleEnd.h"
#include "game/foundation/tables/PlayType.h"
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleMoveType.h"

struct KillRankStruct {
  DataStruct::RoleType role_type{};
  int kill_number = 0;
};

class StageDataManage : public Component {
 public:
  using PlayType = DataStruct::PlayType;
  using RoleType = DataStruct::RoleType;
  static inline Ref<StageDataManage> _instance;
  static bool IsOver() { return isBattleOver; }

  Ref<SceneObject> _main_camera;  // set in the scene: the camera rig
  FIELDS(_main_camera)

  RoleMoveType _player_move_type = RoleMoveType::RoleMoveType_0;  // what "up" on the stick means
  int _stage_id = 1001;
  PlayType _now_play_type = PlayType::NORMAL;  // what is fought: see Mode.h
  int _kill_normal = 0, _kill_elite = 0, _kill_Boss = 0;
  std::vector<KillRankStruct> _killrank_list;
  bool _is_monster_drop = true;        // what dies leaves loot
  bool& _is_game_over = isBattleOver;  // loot and kills count no more
  std::vector<int> _stage_task_list;   // daily tasks completed in this battle

  // Collected
  float _addition_pro = 1;  // hard tiles pay more
  int64_t _stage_gold = 0, _stage_diamond = 0, _stage_shovel = 0;
  int64_t _stage_military_exploits = 0, _stage_tacticalGuide = 0;  // medals, books
  std::vector<int> _stage_chest_list, _stage_eq_list;

  // The end
  std::vector<int64_t> _once_id_list;  // of the granted chests, in the order of _stage_chest_list
  int _first_reward = 0;               // what a defeat kept: 1 the gold, 0 nothing
  bool _cavern_show_reward = false;    // a finished epic run multiplies its loot by _cavern_up_pro
  float _cavern_up_pro = 1;
  bool _is_up_ad = false;  // the loot was doubled

  void Created() override;
  void Started() override;
  void Destroyed() override { _is_game_over = false; }

  // The start, once the squad stands
  void InitStage(int stage);
  void InitStageCamera();
  void StartGameByStage();
  void InitStageWeather(int code);  // tens: noon, dusk, night; units: clear, rain, snow, sand

  // Loot; returns how much it became, as hard tiles pay more
  int64_t GetGoldCoins(int64_t amount) { return Collect(_stage_gold, amount); }
  int64_t GetDiamond(int64_t amount) { return Collect(_stage_diamond, amount); }
  int64_t GetShovel(int64_t amount) { return Collect(_stage_shovel, amount); }
  int64_t GetMilitaryExploits(int64_t amount) { return Collect(_stage_military_exploits, amount); }
  int64_t GetTacticalGuide(int64_t amount) { return Collect(_stage_tacticalGuide, amount); }
  void GetChest(int chest);
  void GetRoleEq(int equipment);

  static void NoteHit();  // an enemy was hit, whether it hurt or not
  // Kills; No_Role: no hero did it
  void Kill_NORMAL(RoleType killer);
  void Kill_ELITE();
  void Kill_BOSS();
  void SaveKillMonster(RoleType killer);
  int GetKillNumberByType(RoleType hero) const;
  int GetAllKillNumber() const { return _kill_normal; }
  static void SaveCounts();  // for the tasks of the day and the awards

  // The end: closes the tallies and grants what the outcome leaves
  void GameOver(bool isWin);
  void RewardGame();
  void FailReward();
  void UpRewardGame();       // an ad doubles a victory's loot
  void FailSurplusReward();  // an ad brings back what a defeat lost
  void UpCavernReward();
  bool CanBeRaised() const;  // an ad would bring more
  void GameVictory();

  // What the result screen shows. For a VIP the tallies hold the bonus already; it has lines of its
  // own.
  int64_t GetGoldNumber() const;
  int64_t GetDiamondNumber() const { return _stage_diamond; }
  int64_t GetShovelNumber() const { return _stage_shovel; }
  int64_t GetMilitaryExploitsNumber() const;
  int64_t GetTacticalGuideNumber() const { return _stage_tacticalGuide; }
  int64_t GetVipGold() const;
  int64_t GetVipMilitaryExploitsNumber() const;
  int GetRoleEqNumber() const { return static_cast<int>(_stage_eq_list.size()); }
  std::map<int, std::vector<int>> GetChestNumber() const;  // ids by kind of chest, 1 to 4
  bool IsCavernShow() const { return _cavern_show_reward; }
  float GetCavernNumber() const { return _cavern_up_pro; }
  static int64_t Times(float factor, int64_t amount);  // rounded as it is paid and shown

 private:
  int64_t Collect(int64_t& tally, int64_t amount);
  std::map<const int64_t*, double> fractions_;  // rounded off each tally, added to its next find
  Routine CountLifeTime();
  double last_hit_ = 0;  // game time
  void TryAirDrop();
  void MendBadRow();
  void AddSpawner();
  int WeatherCode() const;
  void AddVipBonus();
  bool HasAmounts() const;                  // gold, gems ...: not only chests and equipment
  void GrantTallies(float from, float to);  // `from` times was paid before, now it is `to` times
  void EndWon();
  void EndLost();
  void SaveSurvivalLevel() const;
  int64_t EndlessMedals() const;
};
