// Equipment: each piece belongs to one hero and raises one stat.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/RoleType.h"

namespace DataStruct {

enum class RoleEqType { NO_NULL, EQ_HEAD, EQ_HAND, EQ_BODY, EQ_FOOT, EQ_L_WEAPON, EQ_R_WEAPON };

enum class EqAddType {
  HP = 1,
  ATTACK,
  ATTACK_RATE,
  ATTACK_RANGE,
  SHOT_NUMBER,
  PENETRATED,
  REPEL,
  BOOM,
  SHOT_ANGLE,
  ROW_NUMBER,
  TREATMENT_NUMBER
};

struct RoleEqStruct {
  int ID = 0;
  RoleType Role_Type{};
  RoleEqType Type{};
  EqAddType Add_Type{};
  int Number = 0;  // percent
  FIELDS(ID, Role_Type, Type, Add_Type, Number)
};

}  // namespace DataStruct

class ReadRoleEqData : public Component {
 public:
  static inline Ref<ReadRoleEqData> _instance;
  Map<int, DataStruct::RoleEqStruct> RoleEqDataList;

  void Created() override;
  const DataStruct::RoleEqStruct& GetDataByID(int _id) const;
};
