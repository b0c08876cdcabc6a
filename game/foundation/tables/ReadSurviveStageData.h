// Survival: 28 chapters, each row for a range of levels.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/Cell.h"
#include "game/foundation/tables/PlayType.h"

namespace DataStruct {

struct SurviveMonster {
  int _monster_id = 0, _weight = 0;
};
struct SurviveTime {
  int _monster_number = 0;
  int _down_number = 0;  // a hero drops in after so many kills
};

struct SurviveStageStruct {
  int ID = 0;
  int Chapter = 0;
  Cell Level;
  int _min_level = 0, _max_level = 0;  // both included
  int Type = 0;                        // a PlayScene
  int Brightness = 0, Degrees = 0;
  Cell Time;
  List<SurviveTime> _survive_time;
  Cell Monster_Type, Elite_Type, BOSS_Type;
  List<SurviveMonster> _monster_list, _elite_list, _boss_list;
  float Create_Time = 0;  // seconds between two spawns
  FIELDS(ID, Chapter, Level, Type, Brightness, Degrees, Time, Monster_Type, Elite_Type, BOSS_Type,
         Create_Time)
};

}  // namespace DataStruct

class ReadSurviveStageData : public Component {
 public:
  static inline Ref<ReadSurviveStageData> _instance;
  std::vector<DataStruct::SurviveStageStruct> StageDataList;

  void Created() override;
  const DataStruct::SurviveStageStruct& GetDataByLevel(int _chapter, int _level) const;  // or zeros
};
