// What the map's board is built from: the stages of one chapter, and the toys that dress their
// tiles.
#pragma once
#include <vector>

#include "game/foundation/tables/PlayType.h"
#include "game/profile/PlayerSaveData.h"

struct StageStruct {
  int Chapter_ID = 0, ID = 0;
  StagePoint Coordinate;
  int Type = 0;  // which art set dresses it
  DataStruct::PlayScene Index{};
  DataStruct::PlayType scence_pattern{};
  int BOSS_Point = 0, BOSS_ID = 0;  // above 0: a boss stands on it

  // The stages of a line share one tile, one after the other.
  int Last_ID = 0, Next_ID = 0;
  std::vector<int> _line_id;
  bool is_firstline = true;   // no other stage leads to it
  bool is_open_clone = true;  // this one has the tile
};

struct StageClass {
  std::vector<StageStruct> stageData;  // in the chapter's order
};

// The art set of one map type. Its lists name models of content/world/models/board.xml.
struct MapPreferStruct {
  int _type = 0;
  std::string unlock_str, lock_str;  // the plastic of open and locked tiles; alpha: how bare
  std::vector<std::string> _Obj, _up, _down;  // tiles, props at their back and at their front
  std::vector<std::string> country;           // what lies around the stages
  FIELDS(_type, unlock_str, lock_str, _Obj, _up, _down, country)
};
