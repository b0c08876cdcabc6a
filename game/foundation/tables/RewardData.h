// The two small records that half of the game hands around.
#pragma once
#include "engine/object/Describe.h"

namespace DataStruct {

// So much of something. What the type stands for is the giver's own numbering: tasks, level
// track, chapters and loot libraries each have one.
struct RewardData {
  int _type = 0;
  int _number = 0;
  FIELDS(_type, _number)
};

}  // namespace DataStruct
