// The fixture for the menu's map, with two heroes and after the tutorial.
#pragma once
#include "engine/time/Chance.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/tables/RoleType.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/rewards/ItemLibraryManage.h"
#include "game/selfplay/Trial.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapItem.h"
#include "tests/support/Menu.h"

class BoardTest : public MenuTest {
 protected:
  // The base constructor has started the game by now, so the instances used here exist. The fixed
  // seed makes the random draws repeatable.
  BoardTest() {
    Chance::Seed(5);
    RolesDataManage::_instance->UnlockRoleByType(DataStruct::RoleType::Role_Shotgun);
    ItemLibraryManage::_instance->_save_data._is_shovel_Gift = true;  // digs find loot alone
  }

  static SelectMapData& Chosen() { return *UIDatamManager::_instance->Now_Select_Map; }
  static MapGeneration& Tiles() { return *MapGeneration::_instance; }
  static MapControl& Control() { return *MapControl::_instance; }
  // Throws rather than asserts, because a function that returns a reference cannot leave through
  // ASSERT.
  static MapItem& Tile(int stage) {
    SceneObject* tile = Tiles().GetFristMap(stage);
    if (!tile) throw std::runtime_error("no tile for stage " + std::to_string(stage));
    return *tile->Get<MapItem>();
  }
  static void TouchTile(int stage) { Newcomer::TouchTile(stage); }

  void OpenAfter(int last) {
    trial::PassUpTo(last);
    OpenMenu();
  }

  // Stands in for a battle without playing one. The touch chooses the stage first, then that
  // choice becomes the last map and gets its result, and the profile is updated to match. All of
  // this has to be in place before the scene loads. No time passes afterwards, so the caller can
  // watch from the first frame on.
  static void ComeBackFrom(int stage, bool won) {  // to the menu's first frame
    TouchTile(stage);
    UIDatamManager::_instance->is_entergame = true;
    UIDatamManager::_instance->Last_Select_Map = UIDatamManager::_instance->Now_Select_Map;
    UIDatamManager::_instance->Last_Select_Map->last_GameState =
        won ? SelectMapData::Won : SelectMapData::Lost;
    if (won)
      Player().AddPastStage(stage);
    else
      Player().ClearNewPoint();
    drive::Load("MainUIScene");
  }
};
