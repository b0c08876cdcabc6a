#pragma once
#include "engine/object/Describe.h"

// A tile of the chapter map. Rows are offset: straight neighbours are two rows away.
struct StagePoint {
  int _stage_x = 0, _stage_y = 0;
  FIELDS(_stage_x, _stage_y)
  bool operator==(const StagePoint& other) const {
    return _stage_x == other._stage_x && _stage_y == other._stage_y;
  }
};
