#include "game/stagemap/MapGeneration.h"

#include <algorithm>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Log.h"
#include "engine/render/Figure.h"
#include "engine/time/Chance.h"
#include "engine/time/Tween.h"
#include "game/battle/Mode.h"
#include "game/foundation/effects/VesselPool.h"
#include "game/foundation/tables/ReadChapterData.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/menus/NewDay.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/tutorial/Moment.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapItem.h"
#include "game/stagemap/MapPropRandomRules.h"
#include "game/stagemap/MapSurroundings.h"
#include "game/store/gifts/OfferChain.h"

REGISTER(MapGeneration, Component)

namespace {
constexpr float kNarrowMagnified = 1.1f;
constexpr vec3 kSignClearOfBoss{-0.5f, 0.4f, 1.1f};  // units of a tile
constexpr size_t kLongestLine = 100;  // a table whose stages lead in a circle ends here
constexpr int kLoneBossRoadIndex = 3;
constexpr const char* kTileWithParts = "GroundBase_Random";  // keeps its first child in the pool
const vec3 kTouchBox{6, 0.2f, 5.4f};                         // around the hexagon, in its own units

std::string KeyOf(StagePoint at) { return fmt::format("{}_{}", at._stage_x, at._stage_y); }

int FirstBossOf(const DataStruct::StageStaticStruct& row) {
  for (const List<int>& wave : row._boss_list)
    for (int boss : wave)
      if (boss != 0) return boss;
  return 0;
}
}  // namespace

void MapGeneration::Started() {
  if (!ChosenStage().is_init || NewDay::_instance->hasBegun) OfferChain::_instance->Begin();
  ChapterDataManager::_instance->UpdateChapterData();
  SetData();
}

void MapGeneration::SetData() {
  if (Player()._save_data.IsHard == 1)
    ChapterControl::_instance->HarderOpen();
  else
    ChapterControl::_instance->EasyOpen();
  if (Player()._is_past_boss > 0) Teach(Moment::BossBeaten);
  ChooseChapter();
  MapPropRandomRules::_instance->InitRandomValue(mapPreferStructs, mapprop_Up, mapprop_Down);
  ReadStages();
  MapRowNumber();
  CloneMapItem();
  SetStreetSign();
  Centre();
  if (!_StageClass.stageData.empty())
    surroundings->Surround(*this, *GetMapModel(_StageClass.stageData.front()));
  MapControl::_instance->AdaptationSlider(MapAllRow);
  Focus();
  Player().SaveData(false);
  ChapterDataManager::_instance->SaveData(false);  // how the tiles look
}

void MapGeneration::ChooseChapter() {
  ChapterControl& chapters = *ChapterControl::_instance;
  chapters.new_chapter_ID = ChapterDataManager::_instance->GetLastPassChater();
  if (ChosenStage()._chapter_id <= 0) ChosenStage()._chapter_id = chapters.new_chapter_ID;
  Player().now_chapter_ID = chapters.now_chapter_ID = ChosenStage()._chapter_id;
  chapters.GetText();
}

// -------------------------------------------------------------------------------------- stages
void MapGeneration::ReadStages() {
  std::vector<StageStruct>& stages = _StageClass.stageData;
  stages.clear();
  for (int id : ReadChapterData::_instance->GetDataByID(ChosenStage()._chapter_id)._stage_list)
    if (const std::optional<StageStruct> stage = ReadStage(id))
      stages.push_back(*stage);
    else
      Error("MapGeneration", "stage {} has no row, no place on the board or no art set", id);
  for (const StageStruct& stage : stages)
    if (stage.Next_ID > 0 && stage.is_firstline && IsStreet(stage.scence_pattern))
      SetLineMapData(SelectLineMap(stage.ID));
}

std::optional<StageStruct> MapGeneration::ReadStage(int id) const {
  if (!ReadStageStaticData::_instance->IsHaveByID(id)) return {};
  const auto& row = ReadStageStaticData::_instance->GetDataByID(id);
  if (row._position.Count() != 2) return {};
  StageStruct stage;
  stage.Chapter_ID = ChosenStage()._chapter_id;
  stage.ID = id;
  stage.Coordinate = {row._position[0], row._position[1]};
  stage.Type = row.Type;
  stage.Index = row.Play_Scene;
  stage.scence_pattern = row.Play_Type;
  stage.BOSS_Point = row.BOSS_Point;
  stage.BOSS_ID = row.BOSS_Point > 0 ? FirstBossOf(row) : 0;
  stage.Next_ID = row.Next;
  if (!GetMapModel(stage)) return {};
  return stage;
}

void MapGeneration::MapRowNumber() {
  MapAllRow = 0;
  for (const StageStruct& stage : _StageClass.stageData)
    MapAllRow = std::max(MapAllRow, static_cast<float>(stage.Coordinate._stage_y));
}

std::vector<StageStruct*> MapGeneration::SelectLineMap(int first) {
  std::vector<StageStruct*> line;
  for (int id = first; line.size() < kLongestLine; id = line.back()->Next_ID) {
    const auto stage = std::ranges::find(_StageClass.stageData, id, &StageStruct::ID);
    if (stage == _StageClass.stageData.end()) break;
    line.push_back(&*stage);
  }
  return line;
}

// The tile goes to the first stage that was not passed, or to the last.
void MapGeneration::SetLineMapData(const std::vector<StageStruct*>& line) {
  std::vector<int> ids;
  for (const StageStruct* stage : line) ids.push_back(stage->ID);
  const int shown = *std::find_if_not(ids.begin(), ids.end() - 1, MapIsComplete);
  int last = 0;
  for (StageStruct* stage : line) {
    stage->_line_id = ids;
    stage->is_firstline = last == 0;
    stage->is_open_clone = stage->ID == shown;
    stage->Last_ID = std::exchange(last, stage->ID);
  }
}

const StageStruct* MapGeneration::GetMapData(int stage) const {
  const auto found = std::ranges::find(_StageClass.stageData, stage, &StageStruct::ID);
  return found == _StageClass.stageData.end() ? nullptr : &*found;
}

bool MapGeneration::MapIsComplete(int stage) {
  return UIDatamManager::_instance->MapIsComplete(stage);
}

// ---------------------------------------------------------------------------------- decoration
const MapPreferStruct* MapGeneration::GetMapModel(const StageStruct& stage) const {
  const auto found = std::ranges::find(mapPreferStructs, stage.Type, &MapPreferStruct::_type);
  return found == mapPreferStructs.end() ? nullptr : &*found;
}

// Chosen once; from then on the tile looks the same on every visit.
StageMode MapGeneration::GetMapModelData(int chapter, const MapPreferStruct& art,
                                         StagePoint coordinate) {
  ChapterDataManager& saved = *ChapterDataManager::_instance;
  const StageMode* known = saved.GetStagePointMode(chapter, coordinate);
  if (known && known->_type == art._type) return *known;
  MapPropRandomRules& bags = *MapPropRandomRules::_instance;
  StageMode mode;
  mode._type = art._type;
  mode._type_index = Chance::Int(0, static_cast<int>(art._Obj.size()));
  mode._is_up_public = Chance::Int(0, 6) == 0;
  mode._up_mode = bags.GetRandomValue(art._type, MapPropRandomRules::Upper, mode._is_up_public);
  mode._is_down_public = Chance::Int(0, 2) == 0;
  mode._down_mode = bags.GetRandomValue(art._type, MapPropRandomRules::Lower, mode._is_down_public);
  if (known)
    saved.ChangeStagePointMode(chapter, coordinate, mode);
  else
    saved.SetStagePointMode(chapter, coordinate, mode);
  return mode;
}

// --------------------------------------------------------------------------------------- tiles
void MapGeneration::CloneMapItem() {
  Player().UpdateStagePoint(ChosenStage()._chapter_id);
  for (const StageStruct& stage : _StageClass.stageData) {
    if (!stage.is_open_clone) continue;
    if (TileAt(stage.Coordinate))
      Error("MapGeneration", "stage {} lies on another one", stage.ID);
    else if (IsStreet(stage.scence_pattern))
      CloneStageMapItem(stage);
    else
      CloneSuperMapItem(stage);
  }
}

void MapGeneration::CloneStageMapItem(const StageStruct& stage) {
  PlaceTile(stage, stage.BOSS_Point > 0 ? *map_boss : *map_tile, 0);
}

void MapGeneration::CloneSuperMapItem(const StageStruct& stage) {
  PlaceTile(stage, *supermap, 180).SurperMapCoinDisplay();
}

MapItem& MapGeneration::PlaceTile(const StageStruct& stage, const SceneObject& source, float turn) {
  SceneObject* tile = VesselPool::Instance().Instantiate(source.name, &source,
                                                         UIDatamManager::_instance->mapitem_root);
  tile->SetParent(board, false);
  tile->SetLocalPosition(RelativePosition(stage.Coordinate));
  tile->SetLocalEuler({0, turn, 0});
  tile->SetScale(stage.BOSS_Point > 0 ? boss_map_scale : public_map_scale);
  tile->SetTag("MapUI");
  tile->Add<BoxCollider>()->size = kTouchBox;
  MapItem& item = *tile->Add<MapItem>();
  mapItem_List.push_back(tile);
  mapItem_Dic[KeyOf(stage.Coordinate)] = &item;
  const MapPreferStruct& art = *GetMapModel(stage);
  item.SetData(stage, art, GetMapModelData(stage.Chapter_ID, art, stage.Coordinate));
  return item;
}

// Odd rows stand half a column aside.
vec3 MapGeneration::RelativePosition(StagePoint at) const {
  const float aside = at._stage_y % 2 != 0 ? -0.5f * mapItem_Hor : 0;
  return {static_cast<float>(at._stage_x) * mapItem_Hor + aside, 0,
          static_cast<float>(at._stage_y) * mapItem_Ver};
}

// The hexagons meet without a gap: a finger on a seam still finds a tile.
bool MapGeneration::IsOverTile(const SceneObject& tile, vec3 world) const {
  const vec3 away = glm::abs(board->ToLocal(world) - tile.LocalPosition());
  const float corner = std::abs(mapItem_Hor) / 3, along = away.z / mapItem_Ver;
  return along <= 1 && away.x <= corner * (1 - along / 2);
}

// Nobody scrolls sideways, so the chapter's columns go to the middle of the screen; a narrow
// chapter fills it as a wide one does.
void MapGeneration::Centre() {
  if (mapItem_List.empty()) return;
  const auto across = [](const Ref<SceneObject>& tile) { return tile->LocalPosition().x; };
  const auto [left, right] = std::ranges::minmax(mapItem_List, {}, across);
  board->SetLocalPosition({-(across(left) + across(right)) / 2, 0, 0});
  const bool isNarrow = across(right) - across(left) < 2 * std::abs(mapItem_Hor);
  MapControl::_instance->Magnify(isNarrow ? kNarrowMagnified : 1);
}

// Rows from below, each from left to right. Bosses have lamps in place of a number.
void MapGeneration::SetStreetSign() {
  std::vector<MapItem*> tiles;
  for (const Ref<SceneObject>& tile : mapItem_List) tiles.push_back(tile->Get<MapItem>());
  std::ranges::sort(tiles, {}, [](const MapItem* tile) {
    return std::pair(tile->Coordinate._stage_y, -tile->Coordinate._stage_x);
  });
  int number = 0;
  for (MapItem* tile : tiles) {
    if (tile->map_BossPoint <= 0) {
      tile->_road_index = ++number;
    } else if (tile->_line_id.empty()) {
      tile->_road_index = kLoneBossRoadIndex;
    } else {
      const auto place = std::ranges::find(tile->_line_id, tile->map_ID);
      tile->_road_index = static_cast<int>(place - tile->_line_id.begin()) + 1;
    }
    tile->WriteRoadSign();
    const MapItem* inFront = TileAt({tile->Coordinate._stage_x, tile->Coordinate._stage_y - 2});
    if (tile->map_BossPoint <= 0 && inFront && inFront->map_BossPoint > 0)
      tile->temp_MapProp_RoadSign->SetLocalPosition(kSignClearOfBoss);
  }
}

SceneObject* MapGeneration::GetFristMap(int stage) const {
  for (const Ref<SceneObject>& tile : mapItem_List)
    if (tile && tile->Get<MapItem>()->map_ID == stage) return tile;
  return nullptr;
}

MapItem* MapGeneration::TileAt(StagePoint coordinate) const {
  const auto found = mapItem_Dic.find(KeyOf(coordinate));
  return found == mapItem_Dic.end() ? nullptr : found->second.get();
}

// ---------------------------------------------------------------------------- back to the pool
void MapGeneration::RecoveryMapItem() {
  for (const Ref<SceneObject>& tile : mapItem_List) {
    if (!tile) continue;
    RmoveCompent(*tile);
    tile->SetParent(UIDatamManager::_instance->mapitem_root, false);
    VesselPool::Instance().Destroy(tile);
  }
  surroundings->Clear();
  mapItem_List.clear();
  mapItem_Dic.clear();
  Coordinate_Highest.reset();
  Coordinate_Incomplete.clear();
  ChosenStage()._select_obj = nullptr;  // the object lives on and will be another stage's tile
}

void MapGeneration::RmoveCompent(SceneObject& tile) {
  StopTweens(&tile);
  Figure* body = tile.Get<Figure>();
  body->SetMaterial(nullptr);
  for (Component* component : std::vector(tile.Components()))
    if (component != body) World::Destroy(component);
  const SceneObject* kept = tile.name == kTileWithParts ? tile.Child(0) : nullptr;
  for (SceneObject* child : tile.Children())
    if (child != kept) World::Destroy(child);
}
