// One stage of the chapter that the map shows.
#pragma once
#include <vector>

#include "game/foundation/ReadStageStaticData.h"
#include "game/profile/PlayerSaveData.h"

struct StageStruct {
  int Chapter_ID = 0, ID = 0;
  StagePoint Coordinate;
  int Type = 0;  // look of the tile
  DataStruct::PlayScene Index{};
  DataStruct::PlayType scence_pattern{};
  int BOSS_Point = 0, BOSS_ID = 0;  // above 0: a boss stands on it
  int Last_ID = 0, Next_ID = 0;     // stages of a line share one tile, one after the other
  std::vector<int> _line_id;
  bool is_open_clone = true;  // this one has the tile

  bool IsSurvival() const {
    return scence_pattern >= DataStruct::PlayType::SURVIVE_1 &&
           scence_pattern <= DataStruct::PlayType::SURVIVE_28;
  }
  int SurvivalChapter() const { return static_cast<int>(scence_pattern) - 100; }
};

// What the tiles of one kind are made of: names of models.
struct MapPreferStruct {
  int _type = 0;
  Color unlock_str, lock_str;  // of open and locked tiles; alpha: how much of it
  std::vector<std::string> _Obj, _up, _down;
  FIELDS(_type, unlock_str, lock_str, _Obj, _up, _down)
};
