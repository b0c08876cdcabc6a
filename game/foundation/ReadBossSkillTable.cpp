#include "game/foundation/ReadBossSkillTable.h"

using namespace DataStruct;

REGISTER(ReadBossSkillTable, Component)

void ReadBossSkillTable::Started() {
  ReadTable<BossSkillAttribute>(
      "Json/monster_skill", [this](BossSkillAttribute& row) { AddByID(AllBossSkillDataDic, row); });
}
