#include "game/foundation/tables/ReadRoleEqData.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadRoleEqData, Component)

void ReadRoleEqData::Created() {
  _instance = this;
  ReadTable<RoleEqStruct>("Json/role_eq",
                          [this](RoleEqStruct& row) { AddByID(RoleEqDataList, row); });
}

const RoleEqStruct& ReadRoleEqData::GetDataByID(int _id) const {
  return RowByID(RoleEqDataList, _id, "Json/role_eq");
}
