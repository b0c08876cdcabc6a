#pragma once

namespace DataStruct {

// The mode of a battle.
enum class PlayType {
  None,
  NORMAL,
  ESCAPE,
  CAVERN,  // the epic challenge
  SURVIVE_1 = 101,
  SURVIVE_2,
  SURVIVE_3,
  SURVIVE_4,
  SURVIVE_5,
  SURVIVE_6,
  SURVIVE_7,
  SURVIVE_8,
  SURVIVE_9,
  SURVIVE_10,
  SURVIVE_11,
  SURVIVE_12,
  SURVIVE_13,
  SURVIVE_14,
  SURVIVE_15,
  SURVIVE_16,
  SURVIVE_17,
  SURVIVE_18,
  SURVIVE_19,
  SURVIVE_20,
  SURVIVE_21,
  SURVIVE_22,
  SURVIVE_23,
  SURVIVE_24,
  SURVIVE_25,
  SURVIVE_26,
  SURVIVE_27,
  SURVIVE_28,
  WORLDBOSS = 1001,
  DEFENSE  // the tower
};

// A battle scene: its name is the value's name.
enum class PlayScene {
  Scene_city_01 = 11,
  Scene_city_02,
  Scene_city_03,
  Scene_city_04,
  Scene_forest_01 = 21,
  Scene_forest_02,
  Scene_forest_03,
  Scene_forest_04,
  Scene_desert_01 = 31,
  Scene_desert_02,
  Scene_desert_03,
  Scene_desert_04,
  Scene_city_escape = 101,
  Scene_forest_escape,
  Scene_desert_escape
};

}  // namespace DataStruct
