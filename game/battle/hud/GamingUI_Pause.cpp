#include <algorithm>

#include "engine/object/World.h"
#include "engine/render/WorldPicture.h"
#include "engine/ui/Button.h"
#include "engine/ui/Joystick.h"
#include "engine/ui/Text.h"
#include "game/battle/hud/GamingUI.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/PublicSettlement.h"

namespace {
constexpr const char* kDoneColor = "#61CC17";
}

// The back key pauses and goes on where a finger could. Who comes back from another window finds
// his battle paused.
void GamingUI::Update() {
  if (ui::IsBackPressed() && stop_plane->IsVisible()) return ContinueGame();
  if (!ui::IsBackPressed() && !ui::IsBackFromElsewhere()) return;
  if (Time::scale > 0 && ui::WhyNotTappable(*stop_button->object).empty()) OpenStopPlane();
}

void GamingUI::OpenStopPlane() {
  if (PublicSettlement::IsOver()) return;
  PlayClick();
  leaving_tip->SetText(PublicSettlement::PaysWhoLeaves() ? "@LeavingKeepsAll" : "@LeavingLosesAll");
  stop_plane->Show(true);
  Animate("OpenStopPlane", kPause);
  task_list = TaskStruct::OfToday();
  std::stable_partition(task_list.begin(), task_list.end(),
                        [](const TaskStruct& task) { return task.IsDone(); });
  for (TaskStruct& task : task_list) {
    SceneObject* line = World::Instantiate(task_obj, task_parent);
    line->SetScale(1);
    line->SetLocalRotation(kNoTurn);
    task.Show(line, kDoneColor);
  }
  pause_.emplace();
}

void GamingUI::CloseStopPlane() {
  Dissolve();  // the fight goes on at once
  Animate("CloseStopPlane", kPause);
  HidePauseCard();
}

void GamingUI::HidePauseCard() {
  pause_.reset();
  stop_plane->Show(false);
  for (const TaskStruct& task : task_list) World::Destroy(task.task_obj);
  task_list.clear();
}

void GamingUI::ContinueGame() {
  PlayClick();
  Animate("ClickContinue", kKeys);
  CloseStopPlane();
}

void GamingUI::BackHome() {
  Animate("ClickBackHome", kKeys);
  CloseStopPlane();
  if (!PublicSettlement::EndEarly()) {
    PlayerDataManage::_instance->ClearNewPoint();
    GameOver();
  }
  PlayClick();  // after all other sounds have ended
}

// Ends a run that has no end of its own, with what it brought.
void GamingUI::FastSettlement() {
  PlayClick();
  Animate("ClickFastSettl", kKeys);
  CloseStopPlane();
  PublicSettlement::EndEarly();
}
