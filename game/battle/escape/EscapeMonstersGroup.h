// A zone of an escape's way: how many wait there in this stage, and who they are.
#pragma once
#include "game/battle/MonsterManage.h"
#include "game/foundation/tables/ReadStageStaticData.h"

class EscapeMonstersGroup : public Component {
 public:
  DataStruct::StageTime counts;
  MonsterManage::Templates m_Monsters;
};
