#include "game/foundation/tables/ReadRoleSkillData.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadRoleSkillData, Component)

void ReadRoleSkillData::Created() {
  _instance = this;
  ReadTable<RoleSkillStruct>("Json/role_skill",
                             [this](RoleSkillStruct& row) { RoleSkillDataList.push_back(row); });
}

const RoleSkillStruct& ReadRoleSkillData::GetDataByType(RoleType _type, int Level) const {
  static const RoleSkillStruct none{-1};
  for (const RoleSkillStruct& row : RoleSkillDataList)
    if (row.Role_Type == _type && row.Level == Level) return row;
  return none;
}
