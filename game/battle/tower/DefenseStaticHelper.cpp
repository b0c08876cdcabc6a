#include "game/battle/tower/DefenseStaticHelper.h"

#include <algorithm>

#include "engine/navigation/Agent.h"
#include "engine/platform/AtQuit.h"
#include "engine/platform/Log.h"
#include "engine/platform/WallClock.h"
#include "game/battle/Mode.h"
#include "game/battle/tower/DefenseStageDataManage.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/foundation/tables/ReadAirdropData.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"

using DataStruct::AirdropType;
using DataStruct::RoleType;
using namespace std::chrono_literals;

AT_QUIT(DefenseStaticHelper::ForgetRun())

namespace {
constexpr AirdropType kMachines[] = {AirdropType::Battery, AirdropType::Warping_Point,
                                     AirdropType::Fire_Bomb, AirdropType::Electron_Shock};

DefenseStageDataManage& Manager() { return *DefenseStageDataManage::_instance; }
DefenseSave& Record() { return Manager()._save_data; }
bool IsLongAgo(const std::string& midnight) {
  return LocalNow() - ParseDate(midnight).value_or(DateTime{}) > 24h;
}
}  // namespace

void DefenseStaticHelper::ForgetRun() {
  currLayer = enterLayer = 1;
  listBattledRole.clear();
  dicDefenseAirDrop.clear();
  dicDefenseAirDropUsed.clear();
}

void DefenseStaticHelper::AddBattledRole(RoleType role) {
  if (std::find(listBattledRole.begin(), listBattledRole.end(), role) == listBattledRole.end())
    listBattledRole.push_back(role);
}

void DefenseStaticHelper::InitDicDefenseAirDrop() {
  for (AirdropType machine : kMachines)
    dicDefenseAirDrop[machine] = dicDefenseAirDropUsed[machine] = 0;
  ReadAirdropData::_instance->RestoreDefense();
  Manager().InitByData();
}

void DefenseStaticHelper::CalcDefenseAirDropCount() {
  for (AirdropType machine : kMachines) CalcAirDropTimes(machine);
}

const DataStruct::NumberOfDrop* DefenseStaticHelper::GetNumberOfDropByAirdropType(
    AirdropType type) {
  for (const auto& row : ReadDefenseRelateData::_instance->numberOfDropClass.NumberOfDrop)
    if (row.DropType == 12 - static_cast<int>(type)) return &row;
  return nullptr;
}

// The heroes in battle score by their rarity; the score earns uses.
void DefenseStaticHelper::CalcAirDropTimes(AirdropType type) {
  const DataStruct::NumberOfDrop* row = GetNumberOfDropByAirdropType(type);
  if (!row) return;
  int score = 0;
  for (RoleType hero : listBattledRole) {
    if (!row->listRoleId.Contains(static_cast<int>(hero))) continue;
    const int rarity = RolesDataManage::_instance->GetRoleStaticData(hero).Rarity;
    for (const auto& [wanted, points] : row->listXiyouDuAndScore) {
      if (wanted != rarity) continue;
      score += std::max(points, 0);
      break;
    }
  }
  int threshold = -1;
  for (const auto& [uses, from] : row->listTotalScoreAndTimes) {
    if (from > score || from <= threshold) continue;
    threshold = from;
    dicDefenseAirDrop[type] = uses;
  }
  Debug("DefenseStaticHelper", "machine {}: score {}, {} uses", static_cast<int>(type), score,
        dicDefenseAirDrop[type]);
}

int DefenseStaticHelper::timesAirDrop(AirdropType type) {
  return std::max(dicDefenseAirDrop[type] - dicDefenseAirDropUsed[type], 0);
}

void DefenseStaticHelper::UpdateTimesAirDrop() { CalcDefenseAirDropCount(); }

void DefenseStaticHelper::UpdateMilitaryId(int layer) {
  int rank = -1, highest = -1;
  for (const auto& row : ReadDefenseRelateData::_instance->militaryRankDataClass.MilitaryRankData) {
    if (row.Layers >= layer || row.Layers <= highest) continue;
    highest = row.Layers;
    rank = row.ID;
  }
  Record().currMilitaryId = std::max(Record().currMilitaryId, rank);
  Manager().SaveData(false);
}

int DefenseStaticHelper::GetLastReceiveReward() { return Record().rewardedMilitaryId; }
int DefenseStaticHelper::GetCurrCanRewardId() { return Record().currMilitaryId; }

void DefenseStaticHelper::SetLastReceiveReward() {
  Record().rewardedMilitaryId = Record().currMilitaryId;
  Manager().SaveData(false);
}

DefenseStaticHelper::Entries DefenseStaticHelper::GetGuardModeFightTimes() {
  if (IsLongAgo(Record().lastEnterTime)) {
    Manager().InitDefaultTimesData();
    Record().lastEnterTime = DateText(Midnight(LocalNow()));
    Manager().SaveData(false);
  }
  const int allPay = ReadDefenseRelateData::_instance->defenseBaseProp.listDiamond.Count();
  const bool vip = PlayerDataManage::_instance->IsVIP();
  return {std::max(allPay - Record().timesDiamond, 0), allPay,
          vip ? std::max(timeFreeVip - Record().timesVipUsed, 0) : 0,
          std::max(timeFreeTotal - Record().timeFreeUsed, 0)};
}

void DefenseStaticHelper::SetGuardModeFightTimes(int _type) {
  if (_type == 0) Record().timeFreeUsed++;
  if (_type == 1) Record().timesVipUsed++;
  if (_type == 2) Record().timesDiamond++;
  Manager().SaveData(false);
}

DefenseStaticHelper::StateWeekReward DefenseStaticHelper::GetWeeklyReward() {
  if (Record().isWeekRewarded && IsLongAgo(Record().lastRewardedTime)) {
    Record().isWeekRewarded = false;
    Manager().SaveData(false);
  }
  const std::chrono::weekday today{std::chrono::local_days(DayOf(LocalNow()))};
  const bool payday = today == std::chrono::Wednesday || today == std::chrono::Saturday;
  return payday && !Record().isWeekRewarded ? StateWeekReward::CanReward
                                            : StateWeekReward::CanNotReward;
}

void DefenseStaticHelper::SetWeeklyReward() {
  Record().isWeekRewarded = true;
  Record().lastRewardedTime = DateText(Midnight(LocalNow()));
  Manager().SaveData(false);
}

// --------------------------------------------------------------------- the tower as a target
float DefenseStaticHelper::GetExtScope(int type) {
  if (!IsTowerBattle()) return 0;
  return type == 1 ? 72 : type == 2 || type == 3 ? 6 : 0;
}

void DefenseStaticHelper::SetTowerToDestination(Agent* agent, bool _is_only_one_target) {
  if (_is_only_one_target || !agent || !IsTowerBattle() || !DefenseTowerManager::_instance) return;
  agent->SetDestination(DefenseTowerManager::_instance->object->Position());
}
