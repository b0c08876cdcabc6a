// The heroes: one row for each hero, rank and level, with its stats and the price of the next step.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/Cell.h"
#include "game/foundation/tables/RoleType.h"

namespace DataStruct {

enum class Role_UP_Type { UP_Level = 1, UP_Quality, MAX_Level };  // what the next step is

struct RolesStruct {
  int ID = 0;
  RoleType Type{};
  int Rank = 0;       // from 0
  int Level = 0;      // within the rank, from 1
  int Max_Level = 0;  // of this rank
  int Weapon_Level = 0;
  Cell Common_Eq;
  List<int> _common_eq_list;
  int Skill_Eq = 0;
  int64_t HP = 0, Attack = 0;
  float Attack_Rate = 0;  // seconds between attacks
  float Move_Speed = 0, Attack_Distance = 0;
  int Shot = 0, Penetrated = 0;
  float Repel = 0, Boom = 0;
  int Shot_Angle = 0, Row_Number = 0, Recovery_Pro = 0;
  // price of the next step
  int PieceNumber = 0, DiamondNumber = 0;
  int64_t GoldNumber = 0;
  int Unlook_Type = 0;  // 0: the player level below unlocks it; 1: hidden until owned
  int Unlook_Level = 0;
  int Rarity = 0;
  Role_UP_Type LevelState{};
  int TacticalGuide = 0;
  FIELDS(ID, Type, Rank, Level, Max_Level, Weapon_Level, Common_Eq, Skill_Eq, HP, Attack,
         Attack_Rate, Move_Speed, Attack_Distance, Shot, Penetrated, Repel, Boom, Shot_Angle,
         Row_Number, Recovery_Pro, PieceNumber, DiamondNumber, GoldNumber, Unlook_Type,
         Unlook_Level, Rarity, LevelState, TacticalGuide)
};

}  // namespace DataStruct

class ReadRolesData : public Component {
 public:
  static inline Ref<ReadRolesData> _instance;
  std::vector<DataStruct::RolesStruct> RolesDataList;

  void Created() override;

  // Levels below 2 count as 1. A row that is not there is logged and reads as zeros.
  const DataStruct::RolesStruct& GetRoleDataByLevel(DataStruct::RoleType _type, int _level,
                                                    int _rank) const;
  const DataStruct::RolesStruct& GetRoleDataByID(int _id) const;
  std::vector<DataStruct::RoleType> GetAllTypeRole() const;  // in table order
  std::vector<DataStruct::RoleType> GetJoining() const;  // whom player levels bring, in this order
  // Unlocked by this player level.
  std::vector<DataStruct::RoleType> GetUserUpRoleByLevel(int _level) const;
  // Fragments from here to the end of the hero's track, the current step included.
  int GetNeedFragmentByMax(DataStruct::RoleType _type, int _level, int _rank) const;
  bool GetIsSkillEq(int _eq_id) const;

 private:
  std::unordered_map<int64_t, size_t> places_;  // of the first row of a hero, rank and level
};
