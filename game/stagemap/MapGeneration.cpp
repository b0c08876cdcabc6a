#include "game/stagemap/MapGeneration.h"

#include <algorithm>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Figure.h"
#include "engine/time/Chance.h"
#include "game/battle/SurviveStageDataManage.h"
#include "game/foundation/ReadChapterData.h"
#include "game/foundation/UIDatamManager.h"
#include "game/menus/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapItem.h"

REGISTER(MapGeneration, Component)

using DataStruct::PlayType;

namespace {
constexpr int kLastEasyStage = 11331, kFirstHardChapter = 1015, kLastHardStage = 20094;
constexpr float kTileRadius = 20;

PlayerDataManage& Player() { return *PlayerDataManage::_instance; }
SelectMapData& Chosen() { return *UIDatamManager::_instance->Now_Select_Map; }
int KeyOf(StagePoint at) { return (at._stage_x + 1000) * 10000 + at._stage_y; }
bool IsBattle(PlayType mode) { return mode == PlayType::NORMAL || mode == PlayType::ESCAPE; }
}  // namespace

void MapGeneration::Started() {
  ChapterDataManager::_instance->UpdateChapterData();
  SetData();
}

void MapGeneration::SetData() {
  PlayerDataManage& player = Player();
  ChapterControl& chapters = *ChapterControl::_instance;
  if (player._save_data.IsHard == 1)
    chapters.HarderOpen();
  else
    chapters.EasyOpen();
  if (player._is_past_boss > 0 && NavalGuideControler::_instence)
    NavalGuideControler::_instence->StartGuideStep(31);
  chapters.new_chapter_ID = ChapterDataManager::_instance->GetLastPassChater();
  if (Chosen()._chapter_id <= 0) Chosen()._chapter_id = chapters.new_chapter_ID;
  player.now_chapter_ID = chapters.now_chapter_ID = Chosen()._chapter_id;
  chapters.GetText();

  ReadStages();
  ChooseOfLines();
  CloneMapItem();
  FillUp();
  SetStreetSign();
  MapControl::_instance->AdaptationSlider(MapAllRow);

  const bool back = Chosen().is_init && !std::exchange(chapters.is_open_updatamapitem, false);
  ChooseTile(back);
  if (back) {
    InitMapUnLockAnimal();
    PlayBossAnimal();
  }
  player.SaveData(false);
  ChapterDataManager::_instance->SaveData(false);  // how the tiles look
}

// -------------------------------------------------------------------------------------- stages
void MapGeneration::ReadStages() {
  _StageClass.clear();
  MapAllRow = 0;
  const int chapter = Chosen()._chapter_id;
  for (int id : ReadChapterData::_instance->GetDataByID(chapter)._stage_list) {
    const auto& row = ReadStageStaticData::_instance->GetDataByID(id);
    StageStruct stage;
    stage.Chapter_ID = chapter;
    stage.ID = id;
    stage.Type = row.Type;
    stage.Index = row.Play_Scene;
    stage.scence_pattern = row.Play_Type;
    stage.BOSS_Point = row.BOSS_Point;
    stage.Next_ID = row.Next;
    if (row._position.Count() != 2 || !GetMapModel(stage)) {
      Error("MapGeneration", "stage {} has no place on the board or no kind of tile", id);
      continue;
    }
    stage.Coordinate = {row._position[0], row._position[1]};
    if (stage.BOSS_Point > 0)
      for (const List<int>& wave : row._boss_list)
        if (stage.BOSS_ID == 0 && !wave.empty()) stage.BOSS_ID = wave[0];
    MapAllRow = std::max(MapAllRow, static_cast<float>(stage.Coordinate._stage_y));
    _StageClass.push_back(std::move(stage));
  }
}

// The stages of a line share one tile. It shows the first that was not passed, or the last.
void MapGeneration::ChooseOfLines() {
  for (StageStruct& first : _StageClass) {
    if (first.Next_ID <= 0 || !first._line_id.empty()) continue;
    std::vector<StageStruct*> line;
    for (int id = first.ID; id > 0 && line.size() < 100;) {
      const auto stage = std::find_if(_StageClass.begin(), _StageClass.end(),
                                      [id](const StageStruct& s) { return s.ID == id; });
      if (stage == _StageClass.end()) break;
      line.push_back(&*stage);
      id = stage->Next_ID;
    }
    std::vector<int> ids;
    for (const StageStruct* stage : line) ids.push_back(stage->ID);
    const auto next = std::find_if(line.begin(), line.end() - 1, [](const StageStruct* stage) {
      return !MapIsComplete(stage->ID);
    });
    for (auto stage = line.begin(); stage != line.end(); ++stage) {
      (*stage)->_line_id = ids;
      (*stage)->is_open_clone = stage == next;
      if (stage != line.begin()) (*stage)->Last_ID = stage[-1]->ID;
    }
  }
}

const StageStruct* MapGeneration::GetMapData(int stage) const {
  for (const StageStruct& one : _StageClass)
    if (one.ID == stage) return &one;
  return nullptr;
}

bool MapGeneration::MapIsComplete(int stage) {
  return UIDatamManager::_instance->MapIsComplete(stage);
}

// --------------------------------------------------------------------------------------- tiles
// Odd rows stand half a column aside.
vec3 MapGeneration::PlaceOf(StagePoint at) const {
  const float aside = at._stage_y % 2 != 0 ? -0.5f * mapItem_Hor : 0;
  return {static_cast<float>(at._stage_x) * mapItem_Hor + aside, 0,
          static_cast<float>(at._stage_y) * mapItem_Ver};
}

const MapPreferStruct* MapGeneration::GetMapModel(const StageStruct& stage) const {
  for (const MapPreferStruct& art : mapPreferStructs)
    if (art._type == stage.Type) return &art;
  return nullptr;
}

// Chosen once; from then on the tile looks the same on every visit.
const StageMode& MapGeneration::GetMapModelData(int chapter, const MapPreferStruct& art,
                                                StagePoint coordinate) {
  ChapterDataManager& saved = *ChapterDataManager::_instance;
  const StageMode* known = saved.GetStagePointMode(chapter, coordinate);
  if (known && known->_type == art._type) return *known;
  const auto count = [](const std::vector<std::string>& models) {
    return static_cast<int>(models.size());
  };
  StageMode mode;
  mode._type = art._type;
  mode._type_index = Chance::Int(0, count(art._Obj));
  mode._is_up_public = Chance::Int(0, 6) == 0;
  mode._up_mode = props_.GetRandomValue(art._type, 0, mode._is_up_public,
                                        count(mode._is_up_public ? mapprop_Up : art._up));
  mode._is_down_public = Chance::Int(0, 2) == 0;
  mode._down_mode = props_.GetRandomValue(art._type, 1, mode._is_down_public,
                                          count(mode._is_down_public ? mapprop_Down : art._down));
  if (known)
    saved.ChangeStagePointMode(chapter, coordinate, mode);
  else
    saved.SetStagePointMode(chapter, coordinate, mode);
  return *saved.GetStagePointMode(chapter, coordinate);
}

void MapGeneration::CloneMapItem() {
  Player().UpdateStagePoint(Chosen()._chapter_id);
  const SceneObject* source = LoadTemplate("Prefab/Map/Tile");
  for (const StageStruct& stage : _StageClass) {
    if (!stage.is_open_clone) continue;
    if (mapItem_Dic.count(KeyOf(stage.Coordinate))) {
      Error("MapGeneration", "stage {} lies on another one", stage.ID);
      continue;
    }
    SceneObject* tile = World::Instantiate(source, board);
    tile->name = "Stage " + std::to_string(stage.ID);
    tile->SetLocalPosition(PlaceOf(stage.Coordinate));
    MapItem* item = tile->Get<MapItem>();
    const MapPreferStruct& art = *GetMapModel(stage);
    item->SetData(stage, art, GetMapModelData(stage.Chapter_ID, art, stage.Coordinate));
    if (stage.IsSurvival()) {
      SurviveStageDataManage& survival = *SurviveStageDataManage::_instance;
      const int chapter = stage.SurvivalChapter();
      item->coin->Show(survival.GetDataByChapter(chapter)._play_time > 0 &&
                       survival.IsOpenQuick(chapter));
    }
    mapItem_List.push_back(tile);
    mapItem_Dic[KeyOf(stage.Coordinate)] = item;
  }
}

// The board goes on around the stages, in unpainted plastic.
void MapGeneration::FillUp() {
  if (_StageClass.empty()) return;
  const MapPreferStruct& art = *GetMapModel(_StageClass.front());
  const SceneObject* source = LoadTemplate("Prefab/Map/Surroundings");
  const vec4 tint{art.lock_str.r, art.lock_str.g, art.lock_str.b, art.lock_str.a};
  for (int y = -5; y <= static_cast<int>(MapAllRow) + 12; y++)
    for (int x = -2; x <= 2; x++) {
      if (mapItem_Dic.count(KeyOf({x, y}))) continue;
      SceneObject* tile = World::Instantiate(source, board);
      tile->SetLocalPosition(PlaceOf({x, y}));
      Figure* figure = tile->Get<Figure>();
      const uint32_t look = static_cast<uint32_t>(x * 7 + y * 13 + 1000);  // always the same
      figure->model = art._up[look % art._up.size()];
      figure->Redress();
      for (Figure* part : tile->AllBelow<Figure>(true)) {
        part->SetValue("_Gray", vec4(1));
        part->SetValue("_GrayColor", tint);
      }
      surroundings_.push_back(tile);
    }
}

void MapGeneration::RecoveryMapItem() {
  for (const Ref<SceneObject>& tile : mapItem_List) World::Destroy(tile);
  for (const Ref<SceneObject>& tile : surroundings_) World::Destroy(tile);
  mapItem_List.clear();
  surroundings_.clear();
  mapItem_Dic.clear();
}

SceneObject* MapGeneration::GetFristMap(int stage) const {
  for (const Ref<SceneObject>& tile : mapItem_List)
    if (tile && tile->Get<MapItem>()->stage.ID == stage) return tile;
  return nullptr;
}

MapItem* MapGeneration::TileAt(StagePoint coordinate) const {
  const auto found = mapItem_Dic.find(KeyOf(coordinate));
  return found == mapItem_Dic.end() ? nullptr : found->second.get();
}

MapItem* MapGeneration::TileUnder(vec3 point) const {
  MapItem* nearest = nullptr;
  float least = kTileRadius;
  for (const Ref<SceneObject>& tile : mapItem_List) {
    const float away = glm::distance(vec2(tile->LocalPosition().x, tile->LocalPosition().z),
                                     vec2(point.x, point.z));
    if (away < least) least = away, nearest = tile->Get<MapItem>();
  }
  return nearest;
}

// Rows from below, each from left to right. Bosses have lamps in place of a number.
void MapGeneration::SetStreetSign() {
  std::vector<MapItem*> tiles;
  for (const Ref<SceneObject>& tile : mapItem_List) tiles.push_back(tile->Get<MapItem>());
  std::stable_sort(tiles.begin(), tiles.end(), [](const MapItem* a, const MapItem* b) {
    const StagePoint p = a->stage.Coordinate, q = b->stage.Coordinate;
    return p._stage_y != q._stage_y ? p._stage_y < q._stage_y : p._stage_x > q._stage_x;
  });
  int number = 0;
  for (MapItem* tile : tiles) {
    Figure& sign = *tile->sign;
    const std::vector<int>& line = tile->stage._line_id;
    if (tile->stage.BOSS_Point <= 0) {
      tile->Number(++number);
    } else if (line.empty()) {
      sign.model = "sign_boss";
      tile->_road_index = 3;
    } else {
      const int passed =
          static_cast<int>(std::find(line.begin(), line.end(), tile->stage.ID) - line.begin());
      sign.model = "sign_line";
      sign.with = "lit=" + std::to_string(tile->is_clearance ? 3 : passed);
      tile->_road_index = passed + 1;
    }
    sign.Redress();
  }
}

// ------------------------------------------------------------------------------------ focus
// Chosen at once is the highest tile that waits to be played; after a battle, the one it was fought
// on until it is won, and then the next on the road.
void MapGeneration::ChooseTile(bool back) {
  MapItem* fought = back ? TileAt(Chosen().Coordinate) : nullptr;
  MapItem* tile = fought && !fought->is_clearance ? fought : nullptr;
  const auto isBetter = [](const MapItem* one, const MapItem* than) {
    if (!than || one->is_clearance != than->is_clearance) return !than || than->is_clearance;
    return one->stage.Coordinate._stage_y > than->stage.Coordinate._stage_y;
  };
  MapItem* best = nullptr;
  bool isPastFought = false;
  for (const Ref<SceneObject>& one : mapItem_List) {
    MapItem* open = one->Get<MapItem>();
    isPastFought |= open == fought;
    if (!open->is_Unlock || open->stage.scence_pattern != PlayType::NORMAL) continue;
    if (isBetter(open, best)) best = open;
    if (!tile && isPastFought && !open->is_clearance) tile = open;
  }
  if (!tile) tile = best;
  if (!tile && !mapItem_List.empty()) tile = mapItem_List.front()->Get<MapItem>();
  if (tile) tile->Select();
}

void MapGeneration::InitMapUnLockAnimal() {
  for (StagePoint point : Player().GetNewPoint())
    if (MapItem* tile = TileAt(point)) tile->object->Show(false);
  CallLater(&MapGeneration::PlayMapUnLockAnimal, 0.6f);
}

void MapGeneration::PlayMapUnLockAnimal() {
  for (StagePoint point : Player().GetNewPoint())
    if (MapItem* tile = TileAt(point)) tile->MapExcessiveAnimtion();
}

void MapGeneration::PlayBossAnimal() {
  const int beaten = Player()._is_past_boss;
  const SelectMapData& last = *UIDatamManager::_instance->Last_Select_Map;
  if (beaten <= 0 || !IsBattle(last.scence_pattern)) return;
  const StageStruct* stage = GetMapData(beaten);
  if (MapItem* tile = stage ? TileAt(stage->Coordinate) : nullptr)
    tile->BossReplaceAnimal();
  else
    Error("MapGeneration", "查找关卡数据错误");
  if (ReadChapterData::_instance->GetDataByID(last._chapter_id).Pass_Stage != beaten ||
      beaten == kLastHardStage)
    return;
  if (beaten != kLastEasyStage) return ChapterControl::_instance->LockAnimalBegin();
  MapControl::_instance->OpenNoTouch();  // no battle begins on a board that goes
  CallLater(&MapGeneration::OpenHard, 2.3f);
}

void MapGeneration::OpenHard() {
  Player()._save_data.IsHard = 1;
  Player().SaveData(false);
  ChapterControl::_instance->initMap(kFirstHardChapter);
  MapControl::_instance->CloseNoTouch();
}
