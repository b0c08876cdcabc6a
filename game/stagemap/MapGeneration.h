// Lays out the board of one chapter: a tile for every stage, or for every line of them. It is built
// when the menu opens and whenever another chapter is chosen.
#pragma once
#include <unordered_map>

#include "engine/object/Component.h"
#include "game/stagemap/MapPropRandomRules.h"
#include "game/stagemap/StageStruct.h"

class MapItem;

class MapGeneration : public Component {
 public:
  static inline Ref<MapGeneration> _instance;

  // set in the scene file
  std::vector<MapPreferStruct> mapPreferStructs;
  std::vector<std::string> mapprop_Up, mapprop_Down;  // for all map types
  Ref<SceneObject> board;                             // the tiles' parent
  float mapItem_Hor = -60, mapItem_Ver = 17;          // between columns, between rows
  FIELDS(mapPreferStructs, mapprop_Up, mapprop_Down, board, mapItem_Hor, mapItem_Ver)

  std::vector<StageStruct> _StageClass;        // the chapter's stages
  std::vector<Ref<SceneObject>> mapItem_List;  // tiles, in the order they were made
  float MapAllRow = 0;

  void Created() override { _instance = this; }
  void Started() override;
  void SetData();
  void RecoveryMapItem();
  SceneObject* GetFristMap(int stage) const;  // its tile, or none
  const StageStruct* GetMapData(int stage) const;
  static bool MapIsComplete(int stage);
  MapItem* TileAt(StagePoint coordinate) const;
  MapItem* TileUnder(vec3 boardPoint) const;  // which one a finger touches
  void ChooseTile(bool back);                 // where to go on; back: from the chosen one
  void OpenHard();

 private:
  void ReadStages();
  void ChooseOfLines();
  void CloneMapItem();
  void FillUp();
  void SetStreetSign();
  void InitMapUnLockAnimal();
  void PlayMapUnLockAnimal();
  void PlayBossAnimal();
  const MapPreferStruct* GetMapModel(const StageStruct& stage) const;
  const StageMode& GetMapModelData(int chapter, const MapPreferStruct& art, StagePoint coordinate);
  vec3 PlaceOf(StagePoint coordinate) const;

  std::unordered_map<int, Ref<MapItem>> mapItem_Dic;  // by coordinate
  std::vector<Ref<SceneObject>> surroundings_;
  MapPropRandomRules props_;
};
