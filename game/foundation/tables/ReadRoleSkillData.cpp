#include "game/foundation/tables/ReadRoleSkillData.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadRoleSkillData, Component)

void ReadRoleSkillData::Created() {
  _instance = this;
  ReadTable<RoleSkillStruct>("Json/role_skill",
                             [this](RoleSkillStruct& row) { RoleSkillDataList.push_back(row); });
}

float RoleSkillStruct::Gained(const SkillNumber& number) const {
  const auto column = [&] {
    switch (number.type) {
      case EqSkill_Type::Attack:
        return Attack;
      case EqSkill_Type::Defense:
      case EqSkill_Type::Shield:
        return Defense;
      case EqSkill_Type::Time:
        return Time;
      case EqSkill_Type::Rate:
        return Rate;
      case EqSkill_Type::Range:
        return Range;
      case EqSkill_Type::Speed:
        return Speed;
      case EqSkill_Type::CD:
        return CD;
      case EqSkill_Type::Number:
        return static_cast<float>(Number);
    }
    return 0.f;
  };
  return number.step * column();
}

float RoleSkillStruct::Value(const SkillNumber& number) const {
  return number.first + (number.unit == SkillUnit::Countdown ? -1 : 1) * Gained(number);
}

const RoleSkillStruct& ReadRoleSkillData::GetDataByType(RoleType _type, int Level) const {
  static const RoleSkillStruct none{-1};
  for (const RoleSkillStruct& row : RoleSkillDataList)
    if (row.Role_Type == _type && row.Level == Level) return row;
  return none;
}
