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
  return number.step * number.In(*this);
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
