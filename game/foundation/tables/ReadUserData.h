// Player levels: the experience each asks for and the gifts along its bar.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/Cell.h"
#include "game/foundation/tables/RewardData.h"

namespace DataStruct {

struct UserRewardData {
  RewardData _data;
  int _exp_pro = 0;  // percent of the level's experience at which it is paid
};

struct UserStruct {
  int ID = 0;
  int Level = 0;
  int MaxLevel = 0;  // the highest there is
  int Exp = 0;       // to rise from this level
  Cell Reward;
  List<UserRewardData> _reward_list;
  FIELDS(ID, Level, MaxLevel, Exp, Reward)
};

}  // namespace DataStruct

class ReadUserData : public Component {
 public:
  static inline Ref<ReadUserData> _instance;
  std::vector<DataStruct::UserStruct> UserDataList;

  void Created() override;
  const DataStruct::UserStruct& GetDataByLevel(int _level) const;  // or zeros
};
