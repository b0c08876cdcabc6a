// What a hero's skill has gained at each level of its skill piece. What the numbers mean to each
// hero stands in his line of HeroKind.cpp.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/HeroKind.h"

namespace DataStruct {

struct RoleSkillStruct {
  int ID = 0;
  RoleType Role_Type{};
  int Level = 0;
  float Attack = 0, Defense = 0, Speed = 0, Rate = 0, Time = 0, Range = 0, CD = 0;
  int Number = 0;
  FIELDS(ID, Role_Type, Level, Attack, Defense, Speed, Rate, Time, Range, CD, Number)

  float Gained(const SkillNumber& number) const;  // since it had no level
  float Value(const SkillNumber& number) const;   // at this level, as the hero's page tells it
};

}  // namespace DataStruct

class ReadRoleSkillData : public Component {
 public:
  static inline Ref<ReadRoleSkillData> _instance;
  std::vector<DataStruct::RoleSkillStruct> RoleSkillDataList;

  void Created() override;
  // A level without a row adds nothing: ID -1 and zeros.
  const DataStruct::RoleSkillStruct& GetDataByType(DataStruct::RoleType _type, int Level) const;
};
