// The rules of guard mode that belong to no object in the scene: the layer, today's entries, the
// military rank, and how often the squad may call each machine.
#pragma once
#include <map>
#include <vector>

#include "game/battle/tower/TowerGain.h"
#include "game/foundation/tables/ReadAirdropData.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/foundation/tables/RoleType.h"

class Agent;
class SceneObject;

struct DefenseStaticHelper {
  using AirdropType = DataStruct::AirdropType;
  enum class StateWeekReward { CanNotReward, CanReward };
  using EnumTowerStrength = ::EnumTowerStrength;
  using EnumEffectStrength = ::EnumEffectStrength;

  static constexpr int timeFreeTotal = 1, timeFreeVip = 1;  // entries a day: free, and for VIP

  static inline int currLayer = 1;                   // being fought
  static inline int enterLayer = 1;                  // at which the run began
  static inline int ScollRemainTimes = 0;            // scroll offers that this run may still take
  static constexpr float timeCloseScoll = 10;        // seconds that one stays on screen
  static constexpr float TowerHurtThreshold = .08f;  // of its full life: the most that a hit takes
  static inline std::vector<DataStruct::RoleType> listBattledRole;
  static inline std::vector<DataStruct::DefenseStrengthData> heroCards;  // taken in this run
  // Uses earned and spent.
  static inline std::map<AirdropType, int> dicDefenseAirDrop, dicDefenseAirDropUsed;

  static void ForgetRun();
  static void AddBattledRole(DataStruct::RoleType role);
  static void InitDicDefenseAirDrop();  // at the start of a run
  static void CalcDefenseAirDropCount();
  static void CalcAirDropTimes(AirdropType type);
  static const DataStruct::NumberOfDrop* GetNumberOfDropByAirdropType(AirdropType type);
  static bool timesHaveByAirDropType(AirdropType type) { return dicDefenseAirDrop[type] > 0; }
  static int timesAirDrop(AirdropType type);
  static void UpdateTimesAirDrop();
  static void MinusTimesAirDrop(AirdropType type) { dicDefenseAirDropUsed[type]++; }
  static void BeginAirDrop(AirdropType type);  // spends a use, drops the machine at once

  // The cards that are offered every few layers
  static const DataStruct::DefenseStrengthData* CardOf(int id);  // none: not in the table
  static void StrengthDefenseProp(int idStrength);
  static bool IsHaveStregth(double value);  // the card has this gain
  static void SetTowerOrSoliderEffect(EnumEffectStrength kind, SceneObject* parent, vec3 point,
                                      float scaleEffect);

  static void UpdateMilitaryId(int layer);
  static int GetLastReceiveReward();
  static int GetCurrCanRewardId();
  static void SetLastReceiveReward();

  struct Entries {  // left today
    int pay, allPay, vip, free;
  };
  static Entries GetGuardModeFightTimes();
  static void SetGuardModeFightTimes(int _type);  // 0 free, 1 VIP, 2 paid
  static StateWeekReward GetWeeklyReward();
  static void SetWeeklyReward();
  // What every enemy asks, in every mode. Without a tower: 0, and nothing happens.
  enum Besieger { Zombie = 1, Elite, Boss };
  static float GetExtScope(int type);  // more reach; squared for a zombie
  // The lured keep their own way.
  static void SetTowerToDestination(Agent* agent, bool _is_only_one_target);

  static int GetDefenResult() { return currLayer - enterLayer; }
};
