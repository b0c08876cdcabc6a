#include "game/stagemap/MapSurroundings.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/render/Figure.h"
#include "game/foundation/effects/MaterialHelper.h"
#include "game/menus/UIDatamManager.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapItem.h"

REGISTER(MapSurroundings, Component)

namespace {
constexpr int kRowsBelow = 8, kRowsAbove = 16, kColumnsAside = 2;  // as far as the camera sees

// The same on every visit, and without a pattern that the eye finds.
size_t Scatter(StagePoint at) {
  return (static_cast<uint32_t>(at._stage_x * 73 + at._stage_y * 151 + 9000) * 2654435761u) >> 16;
}

int HighestClearedRow(const MapGeneration& map) {
  int row = 0;
  for (const Ref<SceneObject>& tile : map.mapItem_List)
    if (const MapItem* item = tile->Get<MapItem>(); item->is_clearance)
      row = std::max(row, item->Coordinate._stage_y);
  return row;
}
}  // namespace

void MapSurroundings::Dress(Figure& figure, StagePoint at, const MapPreferStruct& art) const {
  const size_t chance = Scatter(at);
  figure.model = art.country[chance % art.country.size()];
  const auto land = std::ranges::find(lands, ChosenStage()._chapter_id, &ChapterLand::chapter);
  if (land == lands.end()) return;
  figure.with = "top=" + land->ground;
  const bool isInSight = at._stage_y == -1 || at._stage_y == -2;  // when the chapter is new
  if (land->marks.empty() || (!isInSight && chance % 4 != 0)) return;
  const int number = at._stage_x + kColumnsAside + (at._stage_y % 2 != 0 ? 1 : 0);
  figure.model = "land_mark";
  figure.with += " " + land->marks[static_cast<size_t>(number) % land->marks.size()];
}

void MapSurroundings::Surround(const MapGeneration& map, const MapPreferStruct& art) {
  if (art.country.empty()) return;
  const Color locked = ColorFrom(art.lock_str);
  const Color plastic{locked.r * shade, locked.g * shade, locked.b * shade, 1};
  const int painted = HighestClearedRow(map) + 1;
  for (int y = -kRowsBelow; y <= static_cast<int>(map.MapAllRow) + kRowsAbove; y++)
    for (int x = -kColumnsAside; x <= kColumnsAside; x++) {
      if (map.TileAt({x, y})) continue;
      SceneObject* tile = World::Instantiate(piece, object);
      tile->SetLocalPosition(map.RelativePosition({x, y}));
      Figure& figure = *tile->Get<Figure>();
      Dress(figure, {x, y}, art);
      if (y <= painted) continue;
      MaterialHelper::GUPInstanceSetFloats({{"_Gray", 1}}, figure);
      MaterialHelper::GUPInstanceSetColor("_GrayColor", plastic, figure);
    }
}

void MapSurroundings::Clear() {
  for (SceneObject* tile : object->Children()) World::Destroy(tile);
}
