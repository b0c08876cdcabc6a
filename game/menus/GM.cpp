/*
 * Keeps the developer switches in a small saved record and lets the panel's buttons change the
 * player's progress through the managers that hold it. Each switch setter changes the record,
 * redraws the pictures and saves at once. Started loads the record, so until then the switches
 * have their defaults.
 */
#include "game/menus/GM.h"

#include <algorithm>

#include "engine/object/World.h"
#include "game/foundation/saves/WriteReadDJsonData.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/foundation/ui/UIBase.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/services/SdkHolder.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapItem.h"
#include "game/store/TestGiftControler.h"

REGISTER(DeveloperOnly, Component)
REGISTER(GM, Component)

namespace {
constexpr const char* file = "GMDataManage.json";

// Expects two pictures, off first and on second; ShowSwitches checks the sizes before it calls.
void ShowSwitch(const std::vector<Ref<SceneObject>>& pictures, bool on) {
  pictures[0]->Show(!on);
  pictures[1]->Show(on);
}
}  // namespace

void DeveloperOnly::Created() {
  if (!SdkHolder::IsOpenGM()) World::Destroy(object);
}

void GM::Started() {
  _instance = this;
  LoadingData();
}

void GM::SetRoleInvincible(bool on) {
  _save_data._role_invincible = on;
  ShowSwitches();
  SaveData();
}

void GM::SetHideHitEffect(bool on) {
  _save_data._hide_hit_effect = on;
  ShowSwitches();
  SaveData();
}

void GM::SaveData() { SaveRecord(file, _save_data); }

void GM::LoadingData() {
  LoadRecord(file, _save_data);
  ShowSwitches();
  Debug(file, "LoadData");
}

void GM::ShowSwitches() const {
  if (_roleInvincibleButton.size() < 2 || _hideHitEffectButton.size() < 2) return;  // no panel
  ShowSwitch(_roleInvincibleButton, m_RoleInvincible());
  ShowSwitch(_hideHitEffectButton, m_HideHitEffect());
}

// Goes through what ReadRolesData lists, so a hero added there needs no change here.
void GM::UnAllLockRole() {
  for (const DataStruct::RoleType type : ReadRolesData::_instance->GetAllTypeRole())
    RolesDataManage::_instance->UnlockRoleByType(type);
}

void GM::UnlockRoleByType(int type) {
  RolesDataManage::_instance->UnlockRoleByType(static_cast<DataStruct::RoleType>(type));
}

void GM::AddRoleFragment() {
  for (const DataStruct::RoleType type : ReadRolesData::_instance->GetAllTypeRole())
    RolesDataManage::_instance->AddRoleRoleFragment(type, 100);
}

void GM::AddGoldAndDiamond() {
  constexpr int64_t plenty = 100'000'000'000'000;
  PlayerDataManage& player = *PlayerDataManage::_instance;
  player.ChangeDiamond(plenty, true, true);
  player.ChangeGold(plenty, true, true);
  player.ChangeTacticalGuide(100, true);
  player.ChangeMilitaryExploits(1000, true);
}

void GM::AddAllActorEquipment() { RolesDataManage::_instance->UnlockAllEq_GM(); }

void GM::ExchangeBloodEffect() { SdkHolder::SetUseGreenBlood(); }

void GM::OpenGiftList() {
  if (TestGiftControler::_instence) TestGiftControler::_instence->OpenLayer();
}

// Passes every stage of the static table and saves the switch before it looks for a map, so that
// part works without one too. With a map present the slider is fitted to the number of rows, then
// the stage point of the current chapter is updated, and last the tiles update their state.
void GM::UnlockMap() {
  int rows = 1;
  Player()._play_mode = DataStruct::PlayType::NORMAL;  // after a survival, say, none would pass
  for (const auto& [id, stage] : ReadStageStaticData::_instance->StageDataList) {
    PlayerDataManage::_instance->AddPastStage(id);
    // The second value of a position counts as a row: positions ending in 3, 9 and 5 give 9 rows.
    // Entries without exactly two values add none.
    if (stage._position.Count() == 2) rows = std::max(rows, stage._position[1]);
  }
  ChapterDataManager::_instance->UpdateChapterData();
  _save_data._unlock_map = true;
  SaveData();
  if (!MapGeneration::_instance) return;
  MapControl::_instance->AdaptationSlider(static_cast<float>(rows));
  PlayerDataManage::_instance->UpdateStagePoint(PlayerDataManage::_instance->now_chapter_ID);
  for (const Ref<SceneObject>& tile : MapGeneration::_instance->mapItem_List)
    tile->Get<MapItem>()->UpdateMapState();
}
