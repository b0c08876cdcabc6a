#include "game/stagemap/MapControl.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Text.h"
#include "game/battle/SurviveStageDataManage.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ReadStageStaticData.h"
#include "game/foundation/ReadSurviveStageData.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/foundation/ToolControler.h"
#include "game/foundation/UIDatamManager.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/menus/LayerControler.h"
#include "game/menus/NavalGuideControler.h"
#include "game/menus/RoleChooseControl.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapItem.h"
#include "game/stagemap/MapSurvivalModel.h"
#include "game/stagemap/NewFightButton.h"

REGISTER(MapControl, TabPage)

namespace {
constexpr float kScrollToBoard = 0.23f;
constexpr Color kEnough{0.012f, 0.569f, 0.196f, 1}, kTooFew{0.788f, 0.408f, 0.035f, 1};

PlayerDataManage& Player() { return *PlayerDataManage::_instance; }
SelectMapData& Chosen() { return *UIDatamManager::_instance->Now_Select_Map; }
int SurvivalChapter() { return static_cast<int>(Chosen().scence_pattern) - 100; }
void GuideStep(int step) {
  if (NavalGuideControler::_instence) NavalGuideControler::_instence->StartGuideStep(step);
}
}  // namespace

void MapControl::Started() {
  Chosen().is_click = false;
  for (const Ref<Button>& button :
       {mining_button, mining_ten_button, begingame_button, survival_button})
    ToolControler::AddTriggersListener(button->object, true, false, true);
  map_slider->changed.Add(this, &MapControl::Move);
  ReadTextConfig::languageChanged.Add(this, &MapControl::UpdateBeginGameData);
  map_Content->SetLocalPosition({0, Low(), 0});
}

void MapControl::EnterTab(int) {
  ChapterControl::_instance->CloseChapterPlane();
  if (is_Openmap) return;
  is_Openmap = true;
  map_slider->Enable(is_click_mappalne);
  board->Show(true);
  FadeTo(ui_bg, 0, 0.2f).Then([wall = ui_bg] { wall->object->Show(false); });
  OpenBeginPlane();
  ShowSideButtons(true);
  Move();
}

void MapControl::LeaveTab() {
  if (!is_Openmap) return;
  if (ChapterControl::_instance) ChapterControl::_instance->CloseChapterPlane();
  CloseBeginPlane();
  is_Openmap = false;
  map_slider->Enable(false);
  ui_bg->object->Show(true);
  FadeTo(ui_bg, 1, 0.2f).Then([self = Ref<MapControl>(this)] {
    if (self && !self->is_Openmap) self->board->Show(false);  // nobody sees it
  });
}

// ----------------------------------------------------------------------------------- the board
// The scroll place counts from the lower edge of a 1280 high screen.
float MapControl::Low() const { return -ui::ScreenSize().y / 2; }

float MapControl::PlaceOfRow(float row) {
  if (row <= 2) return -630;
  if (row == 3) return -780;
  return (row - 4) * -72 - 860;
}

float MapControl::HeightOfRows(float rows) {
  return rows <= 4 ? 1340 : (rows - 4) * (100 - (0.8f - 0.005f * rows) * rows) + 1340;
}

void MapControl::PickTile() {
  if (!is_Openmap) return;
  const auto ray = Camera::Main()->ScreenRay(ui::PointerPosition());
  const vec3 from = board->ToLocal(ray.from), way = board->ToLocal(ray.from + ray.direction) - from;
  if (way.y >= 0) return;
  if (MapItem* tile = MapGeneration::_instance->TileUnder(from - way * (from.y / way.y)))
    tile->Click();
}

void MapControl::ToMove(float row, bool is_init) {
  targe = PlaceOfRow(row) + Low() + 640;
  StopRoutine(&MapControl::Scroll);
  StartRoutine(&MapControl::Scroll, is_init);
}

Routine MapControl::Scroll(bool is_init) {
  map_slider->StopMovement();
  const float part = is_init ? 0.75f : 0.2f;  // of the way, each frame
  for (float left = 1000; std::abs(left) >= 10;) {
    co_await NextFrame();
    const vec3 place = map_Content->LocalPosition();
    left = targe - place.y;
    map_Content->SetLocalPosition(
        {place.x, std::abs(left) < 10 ? targe : place.y + left * part, place.z});
    Move();
  }
}

void MapControl::AdaptationSlider(float rows) {
  RectOf(*map_Content)
      .SetSize({ui::ScreenSize().x, HeightOfRows(rows) + ui::ScreenSize().y - 1280});
  Move();
}

void MapControl::Move() {
  if (!is_Openmap) return;
  const vec3 place = board->LocalPosition();
  board->SetLocalPosition(
      {place.x, place.y, (map_Content->LocalPosition().y - Low() - 640) * kScrollToBoard});
}

// ------------------------------------------------------------------------------ the begin panel
void MapControl::OpenBeginPlane() {
  if (Chosen().is_click) begingame_An->Play("OpenBeginGamePlane", 1);
}
void MapControl::CloseBeginPlane() {
  if (Chosen().is_click) begingame_An->Play("CloseBeginGamePlane", 1);
}

void MapControl::UpdateBeginGamePlane() {
  if (!is_Openmap) return;
  if (!Chosen().is_click)
    begingame_An->Play("OpenBeginGamePlane", 1);
  else if (Chosen()._last_same)
    UpdateBeginGameData();
  else
    begingame_An->Play("CloseBeginGamePlane01", 1);  // and comes up again with its new offer
}

void MapControl::UpdateBeginGameData() {
  const SelectMapData& chosen = Chosen();
  if (!chosen.is_init) return;
  Player()._play_stage_id = chosen._id;
  for (const Ref<Button>& button : {mining_button, mining_ten_button, survival_button})
    button->object->Show(false);
  NewFightButton::_instence->SetMapButton(!chosen._is_mining && !chosen._is_supermap);
  if (chosen._is_mining)
    OfferDigging();
  else if (chosen._is_supermap)
    OfferSurvival();
  else
    OfferBattle();
}

void MapControl::OfferDigging() {
  const int64_t owned = Player().GetShovelNumber();
  const auto offer = [owned](Button* button, Text* text, int count) {
    button->object->Show(true);
    text->SetText(std::to_string(count) + "/" +
                  ToolControler::UnitConversion(static_cast<float>(owned)));
    text->color = owned < count ? kTooFew : kEnough;
  };
  offer(mining_button, shovels, 1);
  offer(mining_ten_button, ten_shovels, 10);
}

void MapControl::OfferSurvival() {
  survival_button->object->Show(true);
  const bool isFree = SurviveStageDataManage::_instance->GetDiamondNumber(SurvivalChapter()) <= 0;
  survivals->SetText(GetText("UI", "DailyFree") + (isFree ? "[1/1]" : "[0/1]") +
                     GetText("UI", "Time"));
}

void MapControl::OfferBattle() {
  SelectMapData& chosen = Chosen();
  Player()._play_mode = chosen.scence_pattern;  // the rating asks for the squad of this mode
  chosen.difficulty = Player().GetMapStar(chosen._id);
  NewFightButton::_instence->ChangeMapSelect(chosen.difficulty);
}

void MapControl::BeginGame() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(130));
  if (!Chosen().is_click) return;  // another board is being laid out
  if (Chosen()._is_mining) {
    if (!SpendShovels(1)) return;
    Chosen()._select_obj->Get<MapItem>()->InitMiningAnimal();
    GuideStep(12);
  } else if (Chosen()._is_supermap) {
    BeginSurvival();
  } else {
    BeginBattle();
  }
}

void MapControl::TenSmoke() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(130));
  if (!Chosen().is_click || !Chosen()._is_mining || !SpendShovels(10)) return;
  const int used = Player()._save_data.Used_Ten_Shovl += 10;
  SdkHolder::LogEvent(SdkEventName::Used_Ten_Shovel, {{"Used_Ten_Shovel", std::to_string(used)}});
  Chosen()._select_obj->Get<MapItem>()->InitTenMiningAnimal();
}

bool MapControl::SpendShovels(int count) {
  PlayerDataManage& player = Player();
  if (player.GetShovelNumber() < count) {
    player.TriggerActivityWindows(4, 10000);
    LayerControler::_instence->OnGoldButton();
    if (noShovels) RiseAndSink(noShovels, 0, 60, 2);
    return false;
  }
  const int used = player._save_data.Used_Shovl += count;
  SdkHolder::LogEvent(SdkEventName::Used_Shovel, {{"Used_Shovel", std::to_string(used)}});
  player.ChangeShovel(-count, true, true);
  UpdateBeginGameData();
  OpenNoTouch();
  return true;
}

void MapControl::BeginBattle() {
  const SelectMapData& chosen = Chosen();
  if (RolesDataManage::_instance->GetUnlockRole(0).Count() <= 1) return GuideStep(50);
  if (chosen._id == 1002) GuideStep(102);
  const int choice = ReadStageStaticData::_instance->GetDataByID(chosen._id).Choice_Number;
  if (RoleChooseControl* squad = RoleChooseControl::_instance;
      squad && choice >= 1 && !std::exchange(squad->is_choose_finish, false))
    return squad->OpenRoleChoosePlane(choice);
  Depart(UIDatamManager::GetScenesName(chosen._index));
}

// First its card opens; the card's own key comes back here when the entry is paid.
void MapControl::BeginSurvival() {
  MapSurvivalModel& card = *MapSurvivalModel::_instance;
  if (!card.is_open_survivalplane) {
    ToMove(static_cast<float>(Chosen().Coordinate._stage_y), false);
    return card.OpenSurvivalModelPalne();
  }
  PlayerDataManage& player = Player();
  const int played = ++player._save_data.Play_Survive;
  SdkHolder::LogEvent(SdkEventName::Play_Survive, {{"Play_Survive", std::to_string(played)}});
  const int chapter = player._survive_chapter = SurvivalChapter();
  SurviveStageDataManage& survival = *SurviveStageDataManage::_instance;
  survival.AddDiamondNumber(chapter);
  survival.is_loading_data = Chosen()._is_pay_supermap;
  const int place = ReadSurviveStageData::_instance->GetDataByLevel(chapter, 1).Type;
  Depart(UIDatamManager::GetScenesName(static_cast<DataStruct::PlayScene>(place)));
  player.SaveData(false);
}

void MapControl::Depart(const std::string& scene) {
  UIDatamManager& data = *UIDatamManager::_instance;
  Player()._play_mode = Chosen().scence_pattern;
  Player()._play_stage_id = Chosen()._id;
  data.Last_Select_Map = data.Now_Select_Map;
  data.Last_Select_Map->last_GameState = 0;
  data.OpenLoad(scene);
}

// --------------------------------------------------------------------------------------- locks
void MapControl::OpenNoTouch() { NoTouch->Show(true); }
void MapControl::CloseNoTouch() { NoTouch->Show(false); }
void MapControl::ShowSideButtons(bool on) { ScaleTo(sideButtons, on ? 1.f : 0.f, 0.2f); }

void MapControl::MapPlaneClickControl(int type, int stage) {
  const MapGeneration& map = *MapGeneration::_instance;
  if (type == 2) {
    is_click_mappalne = false;
    if (SceneObject* tile = map.GetFristMap(stage)) tile->Get<MapItem>()->is_click_mappalne = true;
    return;
  }
  is_click_mappalne = type == 3;
  map_slider->Enable(is_click_mappalne && is_Openmap);
  for (const Ref<SceneObject>& tile : map.mapItem_List) tile->Get<MapItem>()->UpdataClickState();
}

void MapControl::ControlBeginButtonClick(bool dig, bool begin, bool survival, bool tenDig) {
  const auto allow = [](Button* button, bool on) {
    button->interactable = button->Get<Image>()->takesTouches = on;
  };
  allow(mining_button, dig);
  allow(begingame_button, begin);
  allow(survival_button, survival);
  allow(mining_ten_button, tenDig);
}
