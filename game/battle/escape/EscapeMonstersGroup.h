// A zone of an escape's way: how many wait there in this stage, and who they are.
#pragma once
#include "game/battle/MonsterManage.h"
#include "game/foundation/tables/ReadStageStaticData.h"

class SphereCollider;

class EscapeMonstersGroup : public Component {
 public:
  DataStruct::StageTime counts;
  MonsterManage::Templates m_Monsters;
};

// They sit or stroll until the squad is close.
class SleepingZone : public EscapeMonstersGroup {
 public:
  // set in the scene file
  Ref<SceneObject> SpawnPoints, BossPoint;
  Ref<SphereCollider> AttackTrigger;  // who comes so near wakes them
  FIELDS(SpawnPoints, BossPoint, AttackTrigger)
};

// They leap out of a house.
class LeapingZone : public EscapeMonstersGroup {
 public:
  Ref<SceneObject> starts, ends;  // set in the scene file: points to choose from
  FIELDS(starts, ends)
};
