#include "game/foundation/tables/ReadBossSkillTable.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadBossSkillTable, Component)

void ReadBossSkillTable::Created() {
  _Instance = this;
  ReadTable<BossSkillAttribute>(
      "Json/monster_skill", [this](BossSkillAttribute& row) { AddByID(AllBossSkillDataDic, row); });
}
