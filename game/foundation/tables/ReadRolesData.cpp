#include "game/foundation/tables/ReadRolesData.h"

#include <algorithm>
#include <map>

#include "engine/platform/Log.h"
#include "game/foundation/tables/HelperParseString.h"
#include "game/foundation/tables/HeroKind.h"

using namespace DataStruct;

REGISTER(ReadRolesData, Component)

namespace {

int64_t PlaceKey(RoleType type, int level, int rank) {
  return (static_cast<int64_t>(type) * 1000 + rank) * 1000 + level;
}

void AddOnce(std::vector<RoleType>& types, RoleType type) {
  if (std::find(types.begin(), types.end(), type) == types.end()) types.push_back(type);
}

}  // namespace

void ReadRolesData::Created() {
  _instance = this;
  ReadTable<RolesStruct>(
      "Json/role",
      [this](RolesStruct& row) {
        row._common_eq_list = Numbers(row.Common_Eq, '|');
        places_.emplace(PlaceKey(row.Type, row.Level, row.Rank), RolesDataList.size());
        RolesDataList.push_back(std::move(row));
      },
      Nulls::Ignored);
}

const RolesStruct& ReadRolesData::GetRoleDataByLevel(RoleType _type, int _level, int _rank) const {
  static const RolesStruct none;
  const int level = std::max(_level, 1);
  const auto place = places_.find(PlaceKey(_type, level, _rank));
  if (place != places_.end()) return RolesDataList[place->second];
  Error("ReadRolesData", "错误角色数据:{}-{}-{}", KindOf(_type).name, level, _rank);
  return none;
}

const RolesStruct& ReadRolesData::GetRoleDataByID(int _id) const {
  return FirstRow(RolesDataList, [=](const RolesStruct& row) { return row.ID == _id; });
}

std::vector<RoleType> ReadRolesData::GetAllTypeRole() const {
  std::vector<RoleType> types;
  for (const RolesStruct& row : RolesDataList) AddOnce(types, row.Type);
  return types;
}

std::vector<RoleType> ReadRolesData::GetJoining() const {
  std::map<int, std::vector<RoleType>> byLevel;
  for (const RolesStruct& row : RolesDataList)
    if (row.Unlook_Type == 0) AddOnce(byLevel[row.Unlook_Level], row.Type);
  std::vector<RoleType> types;
  for (const auto& [level, heroes] : byLevel)
    types.insert(types.end(), heroes.begin(), heroes.end());
  return types;
}

std::vector<RoleType> ReadRolesData::GetUserUpRoleByLevel(int _level) const {
  std::vector<RoleType> types;
  for (const RolesStruct& row : RolesDataList)
    if (row.Unlook_Type == 0 && row.Unlook_Level == _level) AddOnce(types, row.Type);
  return types;
}

int ReadRolesData::GetNeedFragmentByMax(RoleType _type, int _level, int _rank) const {
  const int level = std::max(_level, 1);
  int fragments = 0;
  for (const RolesStruct& row : RolesDataList)
    if (row.Type == _type && (row.Rank > _rank || (row.Rank == _rank && row.Level >= level)))
      fragments += row.PieceNumber;
  return fragments;
}

bool ReadRolesData::GetIsSkillEq(int _eq_id) const {
  return std::any_of(RolesDataList.begin(), RolesDataList.end(),
                     [=](const RolesStruct& row) { return row.Skill_Eq == _eq_id; });
}
