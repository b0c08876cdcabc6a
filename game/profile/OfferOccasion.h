// What triggers a limited offer: the first argument of PlayerDataManage::TriggerActivityWindows.
// The server's offers use the same numbers.
#pragma once

namespace occasion {

enum Kind {
  GoldShort = 1,
  PlayerLevel,
  Chapter,
  ShovelsShort,
  FragmentsShort,
  RulebooksShort,
  HeroUnlocked,
  GearUnlocked,
  GemsShort
};

inline constexpr int kNoItem = 10000;  // the second argument, where no hero or gear is meant

}  // namespace occasion
