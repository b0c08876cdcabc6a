// The skills of bosses and elites in numbers.
#pragma once
#include "engine/object/Component.h"

namespace DataStruct {

struct BossSkillAttribute {
  int ID = 0;
  int Type = 0;      // which skill
  float HP_Pro = 0;  // share of its life at or below which the boss uses it
  int64_t Attack = 0;
  float Attack_Dis = 0, Attack_Range = 0, Attack_Width = 0;  // reach; radius; width
  float Duration = 0, CD_Time = 0;                           // seconds
  FIELDS(ID, Type, HP_Pro, Attack, Attack_Dis, Attack_Range, Attack_Width, Duration, CD_Time)
};

}  // namespace DataStruct

class ReadBossSkillTable : public Component {
 public:
  static inline Ref<ReadBossSkillTable> _Instance;
  Map<int, DataStruct::BossSkillAttribute> AllBossSkillDataDic;

  void Created() override;
};
