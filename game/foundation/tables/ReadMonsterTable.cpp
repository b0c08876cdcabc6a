#include "game/foundation/tables/ReadMonsterTable.h"

#include <fmt/format.h>

#include "engine/platform/Log.h"
#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadMonsterTable, Component)

std::string MosterBaseAttribute::Template() const {
  const char* const kind = Type == MonsterType::Boss    ? "Boss/Boss_"
                           : Type == MonsterType::Elite ? "Elite/Elite_"
                                                        : "Monster_";
  return fmt::format("Prefab/Monster/{}{}", kind, Key);
}

void ReadMonsterTable::Created() {
  _Instance = this;
  ReadTable<MosterBaseAttribute>("Json/monster", [this](MosterBaseAttribute& row) {
    row._skill_type_list = NumbersButZero(row.Skill_Type);
    row.AllowLoadSkillID = NumbersButZero(row.Skill_ID);
    row._reward_list = Items<MonsterDrop, 2>(row.Reward, Misfit::Skip);
    AddByID(AllMonsterDataDic, row);
  });
  if (!AllMonsterDataDic.Contains(1001))
    Error("ReadMonsterTable", "the plain zombie 1001 has no row");
}

const MosterBaseAttribute& ReadMonsterTable::GetDataByID(int _id) const {
  static const MosterBaseAttribute none;
  if (const auto* row = AllMonsterDataDic.Find(_id)) return *row;
  Error("ReadMonsterTable", "怪物ID错误{}", _id);
  const auto* plain = AllMonsterDataDic.Find(1001);
  return plain ? *plain : none;
}
