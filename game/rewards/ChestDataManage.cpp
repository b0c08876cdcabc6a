#include "game/rewards/ChestDataManage.h"

#include "engine/time/Chance.h"
#include "game/profile/OnlineDataManage.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/TaskDataManage.h"
#include "game/services/SdkHolder.h"

REGISTER(ChestDataManage, Component)

ChestDataManage::ChestDataManage() : SavingManager("ChestDataManage.json") {}

using DataStruct::ChestStruct;
using DataStruct::ChestType;
using namespace std::chrono_literals;

namespace {
constexpr int kUnknownChest = 1001;
constexpr auto kGemBlock = 300s;  // a gem opens so much earlier

const ChestStruct& Row(int chest) { return ReadChestData::_instance->GetDataByID(chest); }

std::vector<int> OpenCards(const ChestStruct& row) {
  std::vector<int> heroes = row.GetRoleIDFragment();
  for (int hero : heroes) {
    if (hero == ChestStruct::kNothingDrawn)
      Player().ChangeGold(ChestDataManage::kGoldForNothing, true, true);
    else
      Heroes().AddRoleRoleFragment(static_cast<DataStruct::RoleType>(hero), 1);
  }
  Heroes().SaveData(false);
  return heroes;
}

std::vector<int> OpenEquipment(const ChestStruct& row) {
  const int piece = row.GetRoleFragment();
  if (piece == ChestStruct::kNothingDrawn) return {piece};
  PlayerDataManage& player = Player();
  Heroes().UnlockEqByID(piece);
  player._save_data._eq_chest_open_number++;
  const int opened = ++player._save_data.Open_Eq_Chest_number;
  SdkHolder::LogEvent(SdkEventName::Open_Eq_Chest, {{"OpenEqChest", std::to_string(opened)}});
  player.SaveData(false);
  return {piece};
}
}  // namespace

bool ChestSaveData::IsOverdue() const {
  const auto end = ParseMoment(_chest_end_time);
  return !end || UtcNow() > *end;
}

ChestSaveData::Span ChestSaveData::RemainingTime() const {
  return IsOverdue() ? Span(0)
                     : std::chrono::duration_cast<Span>(*ParseMoment(_chest_end_time) - UtcNow());
}

void ChestSaveData::ExpediteAD(double minutes) {
  const auto earlier =
      std::chrono::duration_cast<Span>(std::chrono::duration<double, std::ratio<60>>(minutes));
  _chest_end_time = DateText(ParseMoment(_chest_end_time).value_or(UtcNow()) - earlier);
}

void ChestSaveData::CountFromNow() {
  _open_start_time = DateText(UtcNow());
  _chest_end_time = DateText(UtcNow() + std::chrono::seconds(Row(_chest_id).Time));
}

void ChestSaveData::UpdateChestTime() {
  // More than the whole wait is left only when the clock was set back.
  const bool isTooLong = RemainingTime() > std::chrono::seconds(Row(_chest_id).Time);
  if (_is_calculation_time && !isTooLong) return;
  _is_calculation_time = true;
  CountFromNow();
}

void ChestDataManage::Started() {
  _instance = this;
  LoadingData();
  landDay = DayOfMonth(LocalNow());
}

void ChestDataManage::Repair() {
  KeepKnown(_save_data, unknown_, std::identity(), [](const ChestSaveData& chest) {
    return ReadChestData::_instance->ChestDataList.Contains(chest._chest_id);
  });
}

ChestSaveData* ChestDataManage::GetChestByData(int64_t once_id) {
  for (ChestSaveData& chest : _save_data)
    if (chest.once_id == once_id) return &chest;
  return nullptr;
}

int64_t ChestDataManage::AddChestByID(int chest) {
  if (!ReadChestData::_instance->ChestDataList.Contains(chest)) {
    Error("ChestDataManage", "there is no chest {}", chest);
    return 0;
  }
  ChestSaveData held;
  held.once_id = UtcMilliseconds();
  for (const ChestSaveData& other : _save_data)  // hundreds may come within a millisecond
    if (other.once_id == held.once_id) held.once_id++;
  while (GetChestByData(held.once_id)) held.once_id++;
  held._chest_id = chest;
  held._open_type = Row(chest).Open_Type;
  held.CountFromNow();
  _save_data.Add(held);
  SaveData(false);
  if (IsEqChest(chest)) {
    PlayerDataManage& player = Player();
    const int got = ++player._save_data.Get_Eq_Chest_number;
    player.SaveData(false);
    SdkHolder::LogEvent(SdkEventName::Get_Eq_Chest, {{"GetEqChest", std::to_string(got)}});
  }
  return held.once_id;
}

void ChestDataManage::AddChests(int chest, int64_t count) {
  const ChestsTogether together;
  for (int64_t i = 0; i < count; i++) AddChestByID(chest);
}

int64_t ChestDataManage::OpenAll(ChestType kind) {
  int64_t found = 0;
  int opened = 0;
  KeepIf(_save_data, [&](const ChestSaveData& chest) {
    const ChestStruct& row = Row(chest._chest_id);
    if (row.Type != kind) return true;
    found += Chance::Int(row.min_number, row.max_number);
    opened++;
    return false;
  });
  if (opened == 0) return 0;
  OnlineDataManage::CountChange();
  SaveData(false);
  if (kind == ChestType::CHEST_GOlD)
    Player().ChangeGold(found, true, true);
  else
    Player().ChangeDiamond(found, true, true);
  TaskDataManage::_instance->CompleteTask(DataStruct::TaskType::Open_Chest_Number, opened, 0, true);
  return found;
}

int ChestDataManage::Slots() { return Player().IsVIP() ? kVipSlots : kSlots; }

// Wherever the player is: a chest counts from its grant, the next one from when a place is free.
void ChestDataManage::BeginCountdowns() {
  int cards = 0;
  for (ChestSaveData& chest : _save_data)
    if (Row(chest._chest_id).Type == ChestType::CHEST_PIECE && cards++ < Slots())
      chest.UpdateChestTime();
}

void ChestDataManage::SaveData(bool bReset) {
  if (!bReset && together_ > 0) return;
  if (!bReset) BeginCountdowns();
  SavingManager::SaveData(bReset);
}

ChestSaveData::Span ChestDataManage::GetChestRemainingTime(int64_t once_id) {
  const ChestSaveData* chest = GetChestByData(once_id);
  return chest ? chest->RemainingTime() : ChestSaveData::Span(0);
}

int ChestDataManage::GetReceiveDiamond(int64_t once_id) {
  const auto left =
      std::chrono::duration_cast<std::chrono::seconds>(GetChestRemainingTime(once_id));
  return left < 1s ? 0 : static_cast<int>(left / kGemBlock) + 1;
}

std::vector<int> ChestDataManage::ReceiveAwards(int64_t once_id) {
  Player().ChangeDiamond(-GetReceiveDiamond(once_id), true, true);
  const ChestSaveData* chest = GetChestByData(once_id);
  if (!chest) return {};
  const ChestStruct& row = Row(chest->_chest_id);
  std::vector<int> drawn;  // gold and gems are granted by the screen that opens them
  if (row.Type == ChestType::CHEST_PIECE) drawn = OpenCards(row);
  if (row.Type == ChestType::ROLE_EQ) drawn = OpenEquipment(row);
  DeleChestByOnceID(once_id);
  return drawn;
}

std::vector<int> ChestDataManage::Open(int64_t once_id, int64_t found) {
  const ChestSaveData* chest = GetChestByData(once_id);
  if (!chest) return {};
  const ChestType type = Row(chest->_chest_id).Type;
  if (type == ChestType::ROLE_EQ) Player().ChangeDiamond(-kGearPrice, true, true);
  std::vector<int> drawn = ReceiveAwards(once_id);
  if (type == ChestType::ROLE_EQ && drawn.front() == ChestStruct::kNothingDrawn)
    Player().ChangeDiamond(kGearRefund, true, true);
  if (type == ChestType::CHEST_GOlD) Player().ChangeGold(found, true, true);
  if (type == ChestType::CHEST_DIAMOND) Player().ChangeDiamond(found, true, true);
  TaskDataManage::_instance->CompleteTask(DataStruct::TaskType::Open_Chest_Number, 1, 0, true);
  if (type == ChestType::CHEST_PIECE)
    AchievementManager::_instance->CompleteAchievementByType(
        DataStruct::AchievementType::Open_Chest_Number, 1, 0, true);
  return drawn;
}

int ChestDataManage::UpChestID(int64_t once_id) {
  ChestSaveData* chest = GetChestByData(once_id);
  if (!chest) return kUnknownChest;
  const int better = Row(chest->_chest_id).UP_ID;
  if (better == 0) return chest->_chest_id;
  chest->_chest_id = better;
  chest->CountFromNow();
  SaveData(false);
  return better;
}

bool ChestDataManage::IsEqChest(int chest) const { return Row(chest).Type == ChestType::ROLE_EQ; }
bool ChestDataManage::isNextDay() const { return DayOfMonth(LocalNow()) != landDay; }

void ChestDataManage::DeleChestByOnceID(int64_t once_id) {
  for (size_t i = 0; i < _save_data.size(); i++) {
    if (_save_data[i].once_id != once_id) continue;
    _save_data.RemoveAt(i);
    OnlineDataManage::CountChange();
    break;
  }
  SaveData(false);
}
