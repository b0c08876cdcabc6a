// Achievements. Rows of one type and target are a line; its levels ask for more and more.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/Cell.h"
#include "game/foundation/tables/RewardData.h"

namespace DataStruct {

enum class AchievementType {
  Kill_Normal_Monster = 1,
  Kill_Elite_Monster,
  Kill_Boss_Monster,
  JoIn_In_Number,
  Life_Number,
  Open_Chest_Number,
  Game_Success,
  Survive_level,
  Task_Complete,
  Role_level,
  Role_Kill_Monster,
  Stage_life_time,
  Used_shovel,
  Look_AD,
  Complete_Cavern,
  Receive_Day_Reward,
  Complete_Chapter
};

struct AchievementStruct {
  int ID = 0;
  AchievementType Type{};
  int Level = 0;
  int Number = 0;  // the total to reach
  int Target = 0;  // a hero type, boss or survival chapter; 0: any
  Cell RewardContent;
  List<RewardData> _reward_list;
  int Icon = 0;
  FIELDS(ID, Type, Level, Number, Target, RewardContent, Icon)
};

}  // namespace DataStruct

class ReadAchievementData : public Component {
 public:
  static inline Ref<ReadAchievementData> _instance;
  Map<int, DataStruct::AchievementStruct> AchievementDataList;

  void Created() override;
  const DataStruct::AchievementStruct& GetDataByID(int _id) const;
  std::vector<DataStruct::AchievementStruct> GetInitAchievement()
      const;  // the first row of every line
  // ID -1: the line has no such level.
  const DataStruct::AchievementStruct& GetDataByLevel(DataStruct::AchievementType _type, int _level,
                                                      int _target_id) const;
};
