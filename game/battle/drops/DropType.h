// The kinds of battle loot. Loot libraries and the pickup list use the same numbers.
#pragma once

enum class DropType {
  None,
  GOLD,
  DIAMOND,
  SHOVEL,
  CHEST,
  MILITARYEXPLOITS,
  TACTICALGUIDE,
  MEAT = 1001
};
