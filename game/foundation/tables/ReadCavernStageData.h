// The epic challenge: 60 difficulties of five levels, and the endless row (difficulty 2020, level
// 666).
#pragma once
#include "game/foundation/tables/Cell.h"
#include "game/foundation/tables/ReadStageStaticData.h"

namespace DataStruct {

struct CavernMonster {
  int _monster_id = 0, _weight = 0;
};

struct CavernStageStruct {
  int ID = 0;
  int Difficulty = 0, Level = 0;
  int Type = 0;  // a PlayScene
  int Brightness = 0, Degrees = 0;
  Cell Time;
  List<StageTime> _time_list;
  Cell Monster_Type, Elite_Type, BOSS_Type;
  List<CavernMonster> _monster_list, _elite_list, _boss_list;
  float Attack_Multiple = 0, Hp_Multiple = 0;
  float Create_Time = 0;  // seconds between two spawns
  FIELDS(ID, Difficulty, Level, Type, Brightness, Degrees, Time, Monster_Type, Elite_Type,
         BOSS_Type, Attack_Multiple, Hp_Multiple, Create_Time)
};

}  // namespace DataStruct

class ReadCavernStageData : public Component {
 public:
  static inline Ref<ReadCavernStageData> _instance;
  std::vector<DataStruct::CavernStageStruct> StageDataList;

  void Created() override;
  // Both give the first fitting row, or zeros: a battle without waves.
  const DataStruct::CavernStageStruct& GetDataByLevel(int _difficulty, int _level) const;
  const DataStruct::CavernStageStruct& GetDataByLevelId(int idStage) const;
};
