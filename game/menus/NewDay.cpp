#include "game/menus/NewDay.h"

#include "engine/ui/Canvas.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/start/LoadingScene.h"
#include "game/profile/OnlineDataManage.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/ADLoading.h"
#include "game/services/NetworkCheck.h"
#include "game/stagemap/MapControl.h"

REGISTER(NewDay, Component)

namespace {
constexpr float kRests = 1;  // one card may follow the other
}

// Before anything else in the menu looks at the day.
void NewDay::Created() {
  _instance = this;
  hasBegun = Player().IsNewDay();
  if (!hasBegun) return;
  Player().BeginDay();
  Player().CancelCalls(&PlayerDataManage::UpdatePlayer);
  Player().UpdatePlayer();  // at once
  Epic().BeginDay();
  Player().RefreshActivitiesID();
  OnlineDataManage::_instance->bInGame = false;
  LoadingScene::GetHttpReuest();
  if (NetworkCheck::_instance) NetworkCheck::_instance->LookAgain();
}

bool NewDay::IsMenuFree() {
  return MapControl::_instance->IsQuiet() && !ADLoading::_instance->gray_mask->IsOn() &&
         !UIDatamManager::_instance->IsLoading();
}

void NewDay::Update() {
  const bool isNewDay = Player().IsNewDay(), isDue = (isNewDay || ui::isOutgrown) && IsMenuFree();
  freeFor_ = isDue ? freeFor_ + Time::delta : 0;
  if (freeFor_ >= kRests) OpenMenuAnew(isNewDay);
}

// At a start it is without the tile and the battle that he chose last.
void NewDay::OpenMenuAnew(bool asAtAStart) {
  UIDatamManager& menu = *UIDatamManager::_instance;
  if (asAtAStart) menu.Now_Select_Map = menu.Last_Select_Map = std::make_shared<SelectMapData>();
  MapControl::_instance->Depart("MainUIScene");
}
