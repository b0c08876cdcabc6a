// What a hero's card shows: his saved record and his present row of the table, side by side.
#pragma once
#include "game/foundation/tables/RoleType.h"

struct RoleStruct {
  DataStruct::RoleType role_type{};
  int role_level = 0;    // 0: not owned
  int role_quality = 0;  // the colour of his gem
  int role_fragment_Have = 0, role_fragment_Need = 0;
  int role_rank = 0;
  List<int> _role_eq;    // the record's own list
  int unlock_level = 0;  // of the player
};
