// Every enemy's base stats, looks, drops and skills. Each battle mode scales them.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/Cell.h"

namespace DataStruct {

enum class MonsterType { Normal = 1, Elite, Boss };

struct MonsterDrop {
  int _drop_id = 0;      // loot library
  int _drop_weight = 0;  // chance in thousandths
};

struct MosterBaseAttribute {
  int ID = 0;
  int Key = 0;  // number of the model
  MonsterType Type{};
  int64_t Attack = 0, HP = 0;
  float Speed = 0, Run_Speed = 0;
  float Attack_Rate = 0;  // seconds between attacks
  float Size = 0;
  float Attack_Range = 0, Hit_Range = 0, Run_Range = 0;
  int Drop_Pro = 0;  // chance in percent that a kill drops anything
  Cell Reward;
  List<MonsterDrop> _reward_list;
  Cell Skill_Type;
  List<int> _skill_type_list;
  Cell Skill_ID;
  List<int> AllowLoadSkillID;
  int Skin = 0;
  std::string Template() const;  // the path of what is made of it
  FIELDS(ID, Key, Type, Attack, HP, Speed, Run_Speed, Attack_Rate, Size, Attack_Range, Hit_Range,
         Run_Range, Drop_Pro, Reward, Skill_Type, Skill_ID, Skin)
};

}  // namespace DataStruct

class ReadMonsterTable : public Component {
 public:
  static inline Ref<ReadMonsterTable> _Instance;
  Map<int, DataStruct::MosterBaseAttribute> AllMonsterDataDic;

  void Created() override;
  // An id that is not there gives the plain zombie 1001, so that no spawner ever stops.
  const DataStruct::MosterBaseAttribute& GetDataByID(int _id) const;
};
