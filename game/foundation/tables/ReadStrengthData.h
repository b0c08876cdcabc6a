// How much heroes, first stages and survival count. tools/tables works out other tables from these.
#pragma once
#include "engine/object/Component.h"

namespace DataStruct {

// What makes up a hero's combat power: his attack per second times Factor, and times each number of
// his weapon to the power that stands here. 0: it does not count.
struct HeroPower {
  int ID = 0;  // his RoleType
  float Factor = 1;
  float Half_Distance = 0;  // who reaches so far counts half; 0: the distance does not count
  float Shot = 0, Penetrated = 0;
  float Shot_Angle = 0, Usual_Angle = 1;  // counts once
  float Boom = 0, No_Boom = 0;            // a blast this small counts nothing
  FIELDS(ID, Factor, Half_Distance, Shot, Penetrated, Shot_Angle, Usual_Angle, Boom, No_Boom)
};

struct FirstStage {
  int ID = 0;
  float Damage =
      1;  // the part of each hit that heroes take there; on the first, in the first lesson
  FIELDS(ID, Damage)
};

struct SurvivalStrength {
  int ID = 0;                      // the chapter
  float Strength = 1, Growth = 1;  // of its enemies; each wave multiplies them by Growth
  FIELDS(ID, Strength, Growth)
};

}  // namespace DataStruct

class ReadStrengthData : public Component {
 public:
  static inline Ref<ReadStrengthData> _instance;
  Map<int, DataStruct::HeroPower> heroes;
  Map<int, DataStruct::FirstStage> firstStages;
  Map<int, DataStruct::SurvivalStrength> survival;

  void Created() override;
};
