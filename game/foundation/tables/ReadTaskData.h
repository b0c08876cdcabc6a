// Daily tasks: what to do, how often, and what it pays.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/Cell.h"
#include "game/foundation/tables/RewardData.h"

namespace DataStruct {

enum class TaskType {
  Online_Time = 1,
  Kill_Normal_Monster,
  Kill_Elite_Monster,
  Kill_Boss_Monster,
  JoIn_In_Number,
  Life_Number,
  Open_Chest_Number,
  Role_Kill_Monster,
  Game_Success,
  Game_Special,
  Life_Time,
  Task_Complete,
  Role_Up_level,
  One_Role_Up_level,
  Use_Pick_Number,
  Excavation_Gold,
  Excavation_Diamond,
  Excavation_Chest,
  Excavation_Role_Eq,
  Look_Ads,
  Game_Cavern_level
};

struct TaskStaticStruct {
  int ID = 0;
  TaskType Type{};
  int Rank = 0;
  int Level = 0;       // task level from which it is offered
  int TaskNumber = 0;  // count to reach
  int TaskTarget = 0;  // a hero type; 0: anybody
  Cell RewardContent;
  List<RewardData> _reward_list;
  FIELDS(ID, Type, Rank, Level, TaskNumber, TaskTarget, RewardContent)
};

}  // namespace DataStruct

class ReadTaskData : public Component {
 public:
  static inline Ref<ReadTaskData> _instance;
  Map<int, DataStruct::TaskStaticStruct> TaskDataList;

  void Created() override;
  const DataStruct::TaskStaticStruct& GetDataByID(int _id) const;
};
