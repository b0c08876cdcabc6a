#include "game/menus/NewDay.h"

#include "engine/platform/WallClock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/start/LoadingScene.h"
#include "game/profile/OnlineDataManage.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/GeneralRewardPopUp.h"
#include "game/services/NetworkCheck.h"
#include "game/stagemap/MapControl.h"

REGISTER(NewDay, Component)

namespace {
// Seconds
constexpr float kRests = 5;        // one card, and one tap, may follow the other
constexpr float kWindowRests = 1;  // its edge may still be dragged
}  // namespace

// Before anything else in the menu looks at the day.
void NewDay::Created() {
  _instance = this;
  hasBegun = Player().IsNewDay();
  if (!hasBegun) return;
  PayForTasks();
  Player().BeginDay();
  Player().CancelCalls(&PlayerDataManage::UpdatePlayer);
  Player().UpdatePlayer();  // at once
  Epic().BeginDay();
  Player().RefreshActivitiesID();
  OnlineDataManage::_instance->bInGame = false;
  LoadingScene::GetHttpReuest();
  if (NetworkCheck::_instance) NetworkCheck::_instance->LookAgain();
}

// The game lay open: what time alone does is no change of his.
void NewDay::PayForTasks() {
  const OnlineDataManage::NoChange time;
  TaskDataManage::_instance->PayFinished(Player()._save_data._tasks_paid);
  Player().SaveData(false);
}

void NewDay::TellPay() {
  List<Reward>& paid = Player()._save_data._tasks_paid;
  if (paid.empty()) return;
  GeneralRewardPopUp::_instance->ShowPayOfTasks(std::exchange(paid.Items(), {}));
  Player().SaveData(false);
}

void NewDay::Update() {
  if (!Player()._save_data._tasks_paid.empty()) MapControl::WhenAtRest(TellPay);
  const auto isFree = [] { return MapControl::_instance->IsQuiet(); };  // takes its time
  if (UtcSeconds() > Player().offersLast && isFree()) {
    Player().offersLast = UtcSeconds() + PlayerDataManage::kAskAgain;
    LoadingScene::AskForOffers();
  }
  const bool isNewDay = Player().IsNewDay();
  const bool isDue = (isNewDay || ui::isOutgrown) && !ui::IsInUse() && isFree();
  freeFor_ = isDue ? freeFor_ + Time::delta : 0;
  if (freeFor_ >= (isNewDay ? kRests : kWindowRests)) OpenMenuAnew(isNewDay);
}

// At a start it is without the tile and the battle that he chose last.
void NewDay::OpenMenuAnew(bool asAtAStart) {
  UIDatamManager& menu = *UIDatamManager::_instance;
  if (asAtAStart) menu.Now_Select_Map = menu.Last_Select_Map = std::make_shared<SelectMapData>();
  MapControl::_instance->Depart("MainUIScene");
}
