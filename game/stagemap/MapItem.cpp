#include "game/stagemap/MapItem.h"

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Settings.h"
#include "engine/render/Figure.h"
#include "engine/render/Marks.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ReadChapterData.h"
#include "game/foundation/ReadMonsterTable.h"
#include "game/foundation/UIDatamManager.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/menus/NavalGuideControler.h"
#include "game/menus/Notices.h"
#include "game/menus/RoleChooseControl.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/UIBossItem.h"

REGISTER(MapItem, Component)

namespace {
const vec3 kTileScale{7, 8, 6.6f}, kBossTileScale{8.8f};

void GuideStep(int step) {
  if (NavalGuideControler::_instence) NavalGuideControler::_instence->StartGuideStep(step);
}
std::string ModelAt(const std::vector<std::string>& models, int index) {
  return models.empty() ? "" : models[static_cast<size_t>(index) < models.size() ? index : 0];
}
void Wear(Figure* figure, const std::string& model) {
  figure->model = model;
  figure->Redress();
}
}  // namespace

// ------------------------------------------------------------------------------------ its look
void MapItem::SetData(const StageStruct& data, const MapPreferStruct& art, const StageMode& mode) {
  const PlayerDataManage& player = *PlayerDataManage::_instance;
  const MapGeneration& map = *MapGeneration::_instance;
  stage = data;
  art_ = art;
  is_Unlock = player._unlock_stage_list.Contains(stage.Coordinate);
  is_clearance = player._complete_stage_list.Contains(stage.Coordinate);
  is_supermap = stage.IsSurvival();
  is_passstage = ReadChapterData::_instance->GetDataByID(stage.Chapter_ID).Pass_Stage == stage.ID;
  const bool boss = stage.BOSS_Point > 0;
  scale_ = boss ? kBossTileScale : kTileScale;
  object->SetScale(scale_);

  Wear(tile, boss          ? "tile_boss"
             : is_supermap ? "tile_survival"
                           : ModelAt(art._Obj, mode._type_index));
  Wear(up, ModelAt(mode._is_up_public ? map.mapprop_Up : art._up, mode._up_mode));
  Wear(down, ModelAt(mode._is_down_public ? map.mapprop_Down : art._down, mode._down_mode));
  up->object->Show(!is_supermap && !boss);
  down->object->Show(!is_supermap && !boss);
  if (boss) {
    boss_ = MakeBoss(stage.BOSS_ID);
    if (boss_ && is_clearance) boss_->object->Show(false);
  }
  ShowState();
  UpdataClickState();
}

void MapItem::Paint(const char* value, vec4 to) {
  for (const Ref<Figure>& figure : {tile, up, down}) figure->SetValue(value, to);
  if (boss_) boss_->SetValue(value, to);
}

void MapItem::Wash(float gray, Color tint) {
  Paint("_Gray", vec4(gray));
  Paint("_GrayColor", {tint.r, tint.g, tint.b, tint.a});
  if (boss_) boss_->SetValue("_Gray", vec4(0));  // one sees from afar what waits there
}

void MapItem::ShowState() {
  if ((is_Unlock && is_clearance) || is_supermap)
    Wash(0, art_.unlock_str);
  else
    Wash(1, is_Unlock ? art_.unlock_str : art_.lock_str);
  MapTwinkle(false);
}

void MapItem::MapTwinkle(bool off) {
  glow->Show(!off && !is_cliking && is_Unlock && !is_clearance);
}

UIBossItem* MapItem::MakeBoss(int boss) {
  const std::string path =
      "UIPrefab/Boss/Boss_" + std::to_string(ReadMonsterTable::_Instance->GetDataByID(boss).Key);
  const SceneObject* source = LoadTemplate(path);
  if (!source) return nullptr;
  SceneObject* figure = World::Instantiate(source, object);
  const bool large = stage.BOSS_ID >= 20201 && stage.BOSS_ID <= 20203;
  figure->SetScale(figure->Scale() * (large ? 1.7f : is_passstage ? 1.6f : 1.3f));
  UIBossItem* item = figure->Get<UIBossItem>();
  item->map_obj = object;
  return item;
}

void MapItem::Number(int index) {
  _road_index = index;
  sign->object->Below<WorldText>()->text = std::to_string(index);
  if (is_clearance) sign->with = "board=meadow";
}

// ----------------------------------------------------------------------------------------- tap
void MapItem::Click() {
  Sequence().Append(ScaleTo(object, scale_ + 1.f, 0.15f)).Append(ScaleTo(object, scale_, 0.1f));
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  PlayerDataManage::_instance->TriggerActivityWindows(2, 10000);
  OfferCloudBackup();
  if (stage.ID == 1001) GuideStep(11);
  const bool canBeChosen = !is_cliking && is_Unlock && is_click_mappalne;
  if (stage.ID == 1002) GuideStep(101);
  if (canBeChosen) Select();
}

void MapItem::Select() {
  if (is_supermap) GuideStep(40);
  if (stage.BOSS_Point > 0) GuideStep(30);
  SelectMapData& chosen = *UIDatamManager::_instance->Now_Select_Map;
  chosen._last_same = false;
  if (MapItem* last = chosen._select_obj ? chosen._select_obj->Get<MapItem>() : nullptr) {
    last->is_cliking = false;
    last->marker->Show(false);
    last->MapTwinkle(false);
    chosen._last_same = last->is_Unlock == is_Unlock && last->is_clearance == is_clearance &&
                        last->is_supermap == is_supermap;
  }
  is_cliking = true;
  marker->Show(true);
  SceneObject* arrow = marker->Child("Arrow");
  StopTweens(arrow);
  arrow->SetLocalPosition({0, 1.9f, .4f});
  MoveYTo(arrow, 2.3f, 0.4f).Ease(InOutSine).Repeat(-1, true);
  MapTwinkle(false);
  ClickData();
  MapControl::_instance->ToMove(static_cast<float>(stage.Coordinate._stage_y), false);
  MapControl::_instance->UpdateBeginGamePlane();
  chosen.is_click = true;
}

void MapItem::ClickData() {
  SelectMapData& chosen = *UIDatamManager::_instance->Now_Select_Map;
  chosen.Coordinate = stage.Coordinate;
  chosen._select_obj = object;
  chosen._chapter_id = stage.Chapter_ID;
  chosen._id = stage.ID;
  chosen._road_index = _road_index;
  chosen._boss_point = stage.BOSS_Point;
  chosen._boss_id = stage.BOSS_ID;
  chosen._type = stage.Type;
  chosen._index = stage.Index;
  chosen.scence_pattern = stage.scence_pattern;
  chosen._is_mining = is_clearance;
  chosen._is_supermap = is_supermap;
  chosen.is_init = true;
  if (!is_supermap && RoleChooseControl::_instance) RoleChooseControl::_instance->UpModelData();
}

void MapItem::UpdataClickState() { is_click_mappalne = MapControl::_instance->is_click_mappalne; }

// Once, when there is something worth keeping.
void MapItem::OfferCloudBackup() {
  if (stage.ID < 1012 || is_supermap || !ICloudPop::_instence || Settings::Has("ICloudTips"))
    return;
  Settings::Set("ICloudTips", "1");
  ICloudPop::_instence->OpenLayer_New_QRW(ICloudPop::CloudBackup);
}

// ------------------------------------------------------------------------------ new and beaten
// The plastic takes on its colours, then settles into what an open tile looks like.
void MapItem::MapExcessiveAnimtion() {
  object->Show(true);
  marker->Show(false);
  glow->Show(false);
  Wash(1, art_.lock_str);
  const auto blend = [this](float t) { Paint("_Transition", vec4(t)); };
  Sequence()
      .Append(CountTo(this, 0, 0.7f, 0.37f, blend))
      .Call([this] {
        ShowState();
        glow->Show(false);
      })
      .Append(CountTo(this, 1, 0, 0.53f, blend))
      .Call([this] {
        MapTwinkle(false);
        marker->Show(is_cliking);
      });
}

void MapItem::BossReplaceAnimal() {
  GetOldBossMode(is_clearance ? stage.ID : stage.Last_ID);
  CallLater(&MapItem::BossDieAnimal, 0.5f);
  if (!is_clearance) CallLater(&MapItem::BossDropAnimal, 1.6f);
}

void MapItem::GetOldBossMode(int stageId) {
  if (boss_) boss_->object->Show(false);
  if (const StageStruct* beaten = MapGeneration::_instance->GetMapData(stageId))
    oldBoss_ = MakeBoss(beaten->BOSS_ID);
}

void MapItem::BossDieAnimal() {
  if (oldBoss_) oldBoss_->StartRoutine(&UIBossItem::BossDieAnimal);
}

void MapItem::BossDropAnimal() {
  if (!boss_) return;
  boss_->object->Show(true);
  boss_->BossDropAnimal();
}
