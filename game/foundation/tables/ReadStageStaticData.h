// Every stage of the map: scene, waves and enemies of a battle, or the route of an escape.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/Cell.h"
#include "game/foundation/tables/PlayType.h"

namespace DataStruct {

// How many of each kind a wave brings.
struct StageTime {
  int _normal_number = 0, _elite_number = 0, _boss_number = 0;
  int _down_number = 0;  // heroes that drop in
};

struct StageReward_Escape {
  int _type = 0;
  int _number = 0;  // drops at one pickup point
  int _price = 0;   // what each is worth
};

struct StageStaticStruct {
  int ID = 0;
  std::string Name;  // of a street like no other, a text of the group "StageName"; else empty
  Cell Position;     // on the board: column and row
  List<int> _position;
  int BOSS_Point = 0;
  int Next = 0;  // the next stage of its line; 0 opens the neighbours
  PlayType Play_Type{};
  PlayScene Play_Scene{};
  int Type = 0;
  int Brightness = 0;  // tens: noon, dusk, night; units: clear, rain, snow, sand
  int Degrees = 0;     // camera yaw
  // waves: the kinds that each one draws from
  Cell Time;
  List<StageTime> _time_list;
  Cell Monster_Type, Elite_Type, BOSS_Type;
  std::vector<List<int>> _monster_list, _elite_list, _boss_list;
  // escapes: names and numbers of scene children
  std::string Start_Index, End_Index;
  int Pursuit_ID = 0;
  std::string Obstacle;
  Cell Normal_Point, Move_Point, Jump_Point;
  List<int> _normal_point_list, _move_point_list, _jump_point_list;
  Cell Move_Time, Jump_Time;
  List<StageTime> _move_time_list, _jump_time_list;
  double HP_Multiple = 0, Attack_Multiple = 0;
  int64_t Difficulty_Number = 0;  // the combat power that makes it easy
  int Task_Level = 0;
  float Create_Time = 0;  // seconds between two spawns
  Cell LandingPoint, RewardPoint;
  List<int> _landing_point_list, _reward_point_list;
  Cell RewardList;
  List<StageReward_Escape> _reward_list;
  int Choice_Number = 0;  // heroes to choose; 0: no choice
  FIELDS(ID, Name, Position, BOSS_Point, Next, Play_Type, Play_Scene, Type, Brightness, Degrees,
         Time, Monster_Type, Elite_Type, BOSS_Type, Start_Index, End_Index, Pursuit_ID, Obstacle,
         Normal_Point, Move_Point, Jump_Point, Move_Time, Jump_Time, HP_Multiple, Attack_Multiple,
         Difficulty_Number, Task_Level, Create_Time, LandingPoint, RewardPoint, RewardList,
         Choice_Number)
};

}  // namespace DataStruct

class ReadStageStaticData : public Component {
 public:
  static inline Ref<ReadStageStaticData> _instance;
  Map<int, DataStruct::StageStaticStruct> StageDataList;

  void Created() override;
  const DataStruct::StageStaticStruct& GetDataByID(int _id) const;
  bool IsHaveByID(int _id) const { return StageDataList.Contains(_id); }
};
