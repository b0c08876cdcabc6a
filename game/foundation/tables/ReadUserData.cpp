#include "game/foundation/tables/ReadUserData.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadUserData, Component)

void ReadUserData::Created() {
  _instance = this;
  ReadTable<UserStruct>("Json/userData", [this](UserStruct& row) {
    for (const ThreeIntValueClass& gift : Items<ThreeIntValueClass, 3>(row.Reward, Misfit::Skip))
      row._reward_list.Add({{gift.oneValue, gift.twoValue}, gift.threeValue});
    UserDataList.push_back(std::move(row));
  });
}

const UserStruct& ReadUserData::GetDataByLevel(int _level) const {
  return FirstRow(UserDataList, [=](const UserStruct& row) { return row.Level == _level; });
}
