#include "game/foundation/tables/ReadDefenseRelateData.h"

#include "engine/platform/Log.h"
#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadDefenseRelateData, Component)

namespace {

// A table of a few rows, whole.
template <class Row, class Settle>
std::vector<Row> ReadAll(const char* path, Settle settle) {
  std::vector<Row> rows;
  ReadTable<Row>(
      path,
      [&](Row& row) {
        settle(row);
        rows.push_back(std::move(row));
      },
      Nulls::Ignored);
  return rows;
}

template <class... T>
void DebugGreen(fmt::format_string<T...> format, T&&... values) {
  Debug("ReadDefenseRelateData", "<color=green>{}</color>",
        fmt::format(format, std::forward<T>(values)...));
}

}  // namespace

void ReadDefenseRelateData::Created() {
  _instance = this;
  const auto bySemicolon = HelperParseString::StringToListBySemicolon;
  const auto pairs = HelperParseString::StringToListTwoValueIntBySplit;
  const auto triples = HelperParseString::StringToListThreeValueIntBySplit;

  const auto base = ReadAll<DefenseBaseProp>("Json/DefenseBaseProp", [&](DefenseBaseProp& row) {
    row.listDiamond = bySemicolon(row.ArrayCostDiamond);
    row.listUnLockRole = pairs(row.ArrayUnLockRole);
    row.listHpLimit = bySemicolon(row.HPRange);
    row.listValueAttackLimit = bySemicolon(row.ValueAttackRange);
    row.listSpeedAttackLimit = bySemicolon(row.SpeedAttackRange);
    row.listScopeLimit = bySemicolon(row.ScopeRange);
    row.listNumberLimit = bySemicolon(row.NumberRange);
  });
  defenseBaseProp = base.empty() ? DefenseBaseProp() : base[0];
  if (!defenseBaseProp.listUnLockRole.empty())
    DebugGreen("defenseBaseProp.listUnLockRole[0].oneValue:{}",
               defenseBaseProp.listUnLockRole[0].oneValue);

  auto& cards = defenseStrengthDataClass.DefenseStrengthData;
  cards = ReadAll<DefenseStrengthData>("Json/DefenseStrengthData", [](DefenseStrengthData&) {});
  if (!cards.empty())
    DebugGreen("defenseStrengthDataClass.DefenseStrengthData[0].SpeedAttack:{}",
               cards[0].SpeedAttack);

  auto& ranks = militaryRankDataClass.MilitaryRankData;
  ranks = ReadAll<MilitaryRankData>("Json/MilitaryRankData", [&](MilitaryRankData& row) {
    row.listRewardWeek = triples(row.RewardWeek);
    row.listRewardLayer = triples(row.RewardLayer);
  });
  if (!ranks.empty())
    DebugGreen("militaryRankDataClass.MilitaryRankData[0].Layers:{}", ranks[0].Layers);

  auto& drops = numberOfDropClass.NumberOfDrop;
  drops = ReadAll<NumberOfDrop>("Json/NumberOfDrop", [&](NumberOfDrop& row) {
    row.listRoleId = bySemicolon(row.Roleid);
    row.listXiyouDuAndScore = pairs(row.DropGrade);
    row.listTotalScoreAndTimes = pairs(row.IncreaseTime);
  });
  if (!drops.empty() && !drops[0].listTotalScoreAndTimes.empty())
    DebugGreen("numberOfDropClass.NumberOfDrop[0].listTotalScoreAndTimes[0].twoValue:{}",
               drops[0].listTotalScoreAndTimes[0].twoValue);
}
