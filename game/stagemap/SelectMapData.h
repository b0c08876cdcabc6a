// The tile that is chosen on the map, kept from the menu through the battle and back.
#pragma once
#include <memory>

#include "engine/object/Ref.h"
#include "game/foundation/tables/PlayType.h"
#include "game/foundation/tables/StagePoint.h"

class SceneObject;

struct SelectMapData {
  int _chapter_id = 0;
  StagePoint Coordinate;
  Ref<SceneObject> _select_obj;  // the tile, while the menu lives
  int _type = 0;                 // look of the board
  int _id = 0;                   // stage
  int _boss_id = 0, _boss_point = 0;
  bool _is_mining = false;                              // a dig site
  bool _is_supermap = false, _is_pay_supermap = false;  // a survival tile
  bool _last_same = false;
  DataStruct::PlayScene _index{};
  DataStruct::PlayType scence_pattern{};
  bool is_init = false, is_click = false;
  int difficulty = 0;
  int _road_index = 0;
  enum Outcome { Undecided, Won, Lost };
  int last_GameState = Undecided;
};
