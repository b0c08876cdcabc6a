#include "game/rewards/ChestControler.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/object/World.h"
#include "engine/platform/WallClock.h"
#include "engine/time/Chance.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/Icons.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/popups/Notices.h"
#include "game/profile/OfferOccasion.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/OpenChestLayer.h"

REGISTER(ChestUnit, Component)
REGISTER(ChestControler, Component)

using DataStruct::ChestStruct;
using DataStruct::ChestType;

namespace {
constexpr int kSlots = 4, kVipSlots = 8, kRefund = 70, kConsolation = 1000;

ChestDataManage& Chests() { return *ChestDataManage::_instance; }
const ChestStruct& Row(const ChestSaveData& chest) {
  return ReadChestData::_instance->GetDataByID(chest._chest_id);
}
bool IsGuideChest(int id) { return id == 3002 || id == 3012 || id == 3022 || id == 3032; }

std::string ClockOf(ChestSaveData::Span left) {
  const int64_t seconds = left.count() / 1000;
  return fmt::format("{}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}
}  // namespace

// ------------------------------------------------------------------------------------ one chest
void ChestUnit::SetData(const ChestSaveData& data, bool active) {
  once_id = data.once_id;
  is_active_ = active;
  chest->SetSprite(icons::Chest(data._chest_id));
  const ChestStruct& row = Row(data);
  if (row.Type == ChestType::CHEST_PIECE) return SetTime();
  goldDimonsNumber = row.min_number >= row.max_number ? row.min_number
                                                      : Chance::Int(row.min_number, row.max_number);
  text->SetText(AmountText(row.min_number) +
                (row.max_number > row.min_number ? "~" + AmountText(row.max_number) : ""));
}

void ChestUnit::SetTime() {
  const ChestSaveData* data = Chests().GetChestByData(once_id);
  if (!data) return;
  const bool ready = is_active_ && data->IsOverdue(), guide = IsGuideChest(data->_chest_id);
  Get<Image>()->SetSprite(ready ? "ui/cell/done" : "ui/cell/common");
  waiting->Show(!is_active_);
  text->object->Show(is_active_ && !ready);
  open->object->Show(is_active_);
  price->Show(!ready && !guide);
  open->object->Child("Text")->Get<Text>()->SetText(ready ? "@Open" : guide ? "@FreeOpen" : "");
  if (!is_active_ || ready) return;
  text->SetText(ClockOf(data->RemainingTime()));
  price->Child("Number")->Get<Text>()->SetText(std::to_string(Chests().GetReceiveDiamond(once_id)));
}

void ChestUnit::Open() {
  const ChestSaveData* data = Chests().GetChestByData(once_id);
  if (!data) return;
  PlayBigClick();
  if (Row(*data).Type == ChestType::CHEST_PIECE)
    OpenCards(*data);
  else
    OpenMoney(Row(*data).Type);
}

void ChestUnit::OpenMoney(ChestType kind) {
  const int amount = goldDimonsNumber;
  Chests().ReceiveAwards(once_id);
  const bool gold = kind == ChestType::CHEST_GOlD;
  const int64_t before = gold ? Player().GetGoldNumber() : Player().GetDiamondNumber();
  if (gold)
    Player().ChangeGold(amount, true, true);
  else
    Player().ChangeDiamond(amount, true, true);
  ChestControler::CountOpened();
  OpenChestLayer::_instence->OpenthisLayer(kind, amount, before, 0, false, false);
  ChestControler::_instence->SetData();
}

void ChestUnit::OpenCards(const ChestSaveData& data) {
  const int id = data._chest_id;
  if (!data.IsOverdue() && IsGuideChest(id)) {  // the first ones are gifts
    Chests().GetChestByData(once_id)->_chest_end_time = data._open_start_time;
    Chests().SaveData(false);
    return SetTime();
  }
  if (Player().GetDiamondNumber() < Chests().GetReceiveDiamond(once_id)) {
    Player().TriggerActivityWindows(occasion::GemsShort, occasion::kNoItem);
    return ICloudPop::_instence->Say("@GemInadequate");
  }
  const std::vector<int> heroes = Chests().ReceiveAwards(once_id);
  ChestControler::CountOpened();
  const bool nothing = heroes.empty() || heroes.front() == ChestStruct::kNothingDrawn;
  if (nothing)
    OpenChestLayer::_instence->OpenthisLayer(ChestType::CHEST_GOlD, kConsolation,
                                             Player().GetGoldNumber() - kConsolation, id, false,
                                             false);
  else
    OpenChestLayer::_instence->OpenThisLayer(heroes, id);
  ChestControler::_instence->SetData();
}

// -------------------------------------------------------------------------------------- the tab
std::vector<const ChestSaveData*> ChestControler::Held(ChestType kind) {
  std::vector<const ChestSaveData*> held;
  for (const ChestSaveData& chest : Chests()._save_data)
    if (Row(chest).Type == kind) held.push_back(&chest);
  return held;
}

void ChestControler::SetData() {
  for (const Ref<ChestUnit>& unit : units_) World::Destroy(unit->object);
  units_.clear();
  const auto gearChests = Held(ChestType::ROLE_EQ);
  gear->Show(!gearChests.empty());
  gearCount->SetText("x" + std::to_string(gearChests.size()));
  Fill(gold, ChestType::CHEST_GOlD);
  Fill(gems, ChestType::CHEST_DIAMOND);
  Fill(cards, ChestType::CHEST_PIECE);
  Chests().SaveData(false);  // countdowns may have begun
}

void ChestControler::Fill(const Section& section, ChestType kind) {
  const std::vector<const ChestSaveData*> held = Held(kind);
  section.none->Show(held.empty());
  const int slots = PlayerConfig::_instance->GetVIPState() ? kVipSlots : kSlots;
  for (int i = 0; i < static_cast<int>(held.size()); i++) {
    const bool active = kind != ChestType::CHEST_PIECE || i < slots;
    if (active && kind == ChestType::CHEST_PIECE)
      Chests().GetChestByData(held[i]->once_id)->UpdateChestTime();
    SceneObject* unit = World::Instantiate(section.unit, section.place);
    unit->Show(true);
    units_.push_back(unit->Get<ChestUnit>());
    units_.back()->SetData(*held[i], active);
  }
}

std::string ChestControler::UntilMidnight() {
  const auto since =
      std::chrono::duration_cast<std::chrono::minutes>(LocalNow() - Midnight(LocalNow())).count();
  const auto left = 24 * 60 - since;
  return fmt::format(" <color=#E170DB>{}h{}min</color>", left / 60, left % 60);
}

void ChestControler::Update() {
  if (!object->IsVisible()) return;
  for (const Ref<ChestUnit>& unit : units_)
    if (unit && unit->price) unit->SetTime();
  goldDescription->SetText(GetText("UI", "GoldChestDes") + UntilMidnight());
  gemDescription->SetText(GetText("UI", "GemChestDes") + UntilMidnight());
}

bool ChestControler::RefreshRedPoint() {
  int cardChests = 0;
  for (const ChestSaveData& chest : Chests()._save_data) {
    if (Row(chest).Type != ChestType::CHEST_PIECE) return true;
    if (cardChests++ < kSlots &&
        (IsGuideChest(chest._chest_id) || (chest._is_calculation_time && chest.IsOverdue())))
      return true;
  }
  return false;
}

void ChestControler::CountOpened() {
  TaskDataManage::_instance->CompleteTask(DataStruct::TaskType::Open_Chest_Number, 1, 0, true);
  AchievementManager::_instance->CompleteAchievementByType(
      DataStruct::AchievementType::Open_Chest_Number, 1, 0, true);
}

void ChestControler::OnPropButton() {
  PlayBigClick();
  const auto gearChests = Held(ChestType::ROLE_EQ);
  if (gearChests.empty()) return;
  if (Player().GetDiamondNumber() < kGearPrice) {
    Player().TriggerActivityWindows(occasion::GemsShort, occasion::kNoItem);
    return ICloudPop::_instence->Say("@GemInadequate");
  }
  Player().ChangeDiamond(-kGearPrice, true, true);
  const std::vector<int> drawn = Chests().ReceiveAwards(gearChests.front()->once_id);
  const bool nothing = drawn.empty() || drawn.front() == ChestStruct::kNothingDrawn;
  CountOpened();
  if (nothing) {
    OpenChestLayer::_instence->OpenthisLayer(ChestType::CHEST_DIAMOND, kRefund,
                                             Player().GetDiamondNumber(), 0, true, true);
    Player().ChangeDiamond(kRefund, true, true);
  } else {
    OpenChestLayer::_instence->OpenthisLayer(ChestType::ROLE_EQ, drawn.front(), 0, 0, false, false);
  }
}
