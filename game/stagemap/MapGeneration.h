// Lays out the board of one chapter: a tile for every stage, or for every line of them. It is built
// when the menu opens and whenever another chapter is chosen. Tiles come from a pool and go back
// to it bare.
//   MapGeneration.cpp         stages, tiles, signs
//   MapGeneration_Focus.cpp   where the player looks first, and what the last battle has changed
#pragma once
#include <optional>
#include <unordered_map>

#include "engine/object/Component.h"
#include "game/stagemap/StageStruct.h"

class MapItem;
class MapSurroundings;
class Material;

class MapGeneration : public Component {
 public:
  static inline Ref<MapGeneration> _instance;

  // set in the scene file
  Ref<SceneObject> board;  // the tiles' parent
  Ref<MapSurroundings> surroundings;
  std::vector<MapPreferStruct> mapPreferStructs;
  std::vector<std::string> mapprop_Up, mapprop_Down;  // models for all map types
  Ref<SceneObject> map_tile, map_boss, supermap, map_prop;
  Ref<SceneObject> streetsign, escape_streetsign, boss_one_streetsign, boss_three_streetsign;
  Ref<SceneObject> click_effect, surround_effect;  // of the chosen tile, of open ones
  Ref<SceneObject> mining_effect, mining_guangzhu_effect, mining_guangzhu_effect_gift;
  const Material* boss_material = nullptr;      // for bosses and elites
  const Material* jingying_material = nullptr;  // that the squad screen shows
  float mapItem_Hor = -60, mapItem_Ver = 17;    // between columns, between rows
  vec3 public_map_scale{7, 8, 6.6f}, boss_map_scale{8.8f};
  FIELDS(board, surroundings, mapPreferStructs, mapprop_Up, mapprop_Down, map_tile, map_boss,
         supermap, map_prop, streetsign, escape_streetsign, boss_one_streetsign,
         boss_three_streetsign, click_effect, surround_effect, mining_effect,
         mining_guangzhu_effect, mining_guangzhu_effect_gift, boss_material, jingying_material,
         mapItem_Hor, mapItem_Ver, public_map_scale, boss_map_scale)
  OPERATIONS(UpwardLocation, DownwardLocation)

  // The board that stands
  StageClass _StageClass;
  std::vector<Ref<SceneObject>> mapItem_List;  // tiles, in the order they were made
  float MapAllRow = 0;
  std::optional<StagePoint> Coordinate_Highest;   // of the unlocked tiles
  std::vector<StagePoint> Coordinate_Incomplete;  // unlocked and not cleared

  void Created() override { _instance = this; }
  void Started() override;
  void SetData();
  void RecoveryMapItem();
  void OpenHard();

  SceneObject* GetFristMap(int stage) const;  // its tile, or none
  const StageStruct* GetMapData(int stage) const;
  static bool MapIsComplete(int stage);
  MapItem* TileAt(StagePoint coordinate) const;
  vec3 RelativePosition(StagePoint coordinate) const;  // on the board
  bool IsOverTile(const SceneObject& tile, vec3 world) const;

  // To the next tile that waits to be played
  void UpwardLocation();
  void SelectNext();  // the lowest tile that waits to be played
  void DownwardLocation();

 private:
  void ChooseChapter();
  void ReadStages();
  std::optional<StageStruct> ReadStage(int id) const;
  void MapRowNumber();
  std::vector<StageStruct*> SelectLineMap(int first);
  static void SetLineMapData(const std::vector<StageStruct*>& line);
  const MapPreferStruct* GetMapModel(const StageStruct& stage) const;
  static StageMode GetMapModelData(int chapter, const MapPreferStruct& art, StagePoint coordinate);

  void CloneMapItem();
  void CloneStageMapItem(const StageStruct& stage);
  void CloneSuperMapItem(const StageStruct& stage);
  MapItem& PlaceTile(const StageStruct& stage, const SceneObject& source, float turn);
  void Centre();
  void SetStreetSign();
  static void RmoveCompent(SceneObject& tile);

  void Focus();
  void ClickMap();
  void InitClickMap();
  MapItem* TileOrFirst(std::optional<StagePoint> coordinate) const;
  void InitMapUnLockAnimal();
  void PlayMapUnLockAnimal();
  void PlayBossAnimal();
  void ChangeChapterColor();

  std::unordered_map<std::string, Ref<MapItem>> mapItem_Dic;  // by coordinate: "2_7"
  std::vector<Ref<MapItem>> newTiles_;                        // hidden until they are revealed
};
