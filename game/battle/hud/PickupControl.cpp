#include "game/battle/hud/PickupControl.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "game/battle/scenery/GlobalConfig.h"
#include "game/rewards/Reward.h"
#include "game/rewards/RewardCell.h"

REGISTER(PickupControl, Component)

namespace {

constexpr int kHeights[] = {44, 16, -13, -41, -74};  // of the lines, the newest on top
constexpr vec3 kEntrance{0, 74, 0};
constexpr float kFadesAfter = 5, kFrame = .016f;
constexpr float kNextAfter = .2f, kSlide = .2f;

}  // namespace

void PickupControl::DropTip(DropType type, int64_t number) {
  if (GlobalConfig::_instance && !GlobalConfig::_instance->bShowPickUp) return;
  if (!object->IsVisible()) return;  // the battle is over
  drop_list.push_back({type, number});
  if (!IsRoutineRunning(&PickupControl::TurnDropData)) {
    InitTrunList();
    StartRoutine(&PickupControl::TurnDropData);
  }
  StopRoutine(&PickupControl::Timer);
  StartRoutine(&PickupControl::Timer);
}

void PickupControl::GameOver() {
  drop_list.clear();
  InitTrunList();
  StopRoutine(&PickupControl::Timer);
  StopRoutine(&PickupControl::TurnDropData);
}

void PickupControl::InitTrunList() {
  for (SceneObject* line : DropList) line->Show(false);
  now_number = -1;
}

void PickupControl::SetAlpha(float alpha) {
  for (SceneObject* line : DropList)
    if (auto group = line->Get<CanvasGroup>()) group->alpha = alpha;
}

Routine PickupControl::Timer() {
  for (float shown = kFrame; shown < kFadesAfter; shown += kFrame) {
    SetAlpha(1 - shown / kFadesAfter);
    co_await Seconds(kFrame);
  }
  SetAlpha(0);
}

Routine PickupControl::TurnDropData() {
  while (true) {
    co_await Seconds(kFrame);
    if (drop_list.empty()) continue;
    SetAlpha(1);
    Add(drop_list.front());
    drop_list.pop_front();
    co_await Seconds(kNextAfter);
  }
}

// A free line, or the oldest one, comes in from above and pushes the others down. Until there are
// five the list grows from the bottom.
void PickupControl::Add(const DropStruct& drop) {
  const auto isFree = [](SceneObject* line) { return !line->IsOn(); };
  const auto found = std::find_if(DropList.begin(), DropList.end(), isFree);
  SceneObject* line = found != DropList.end()
                          ? found->get()
                          : drop_obj_parent->Child(drop_obj_parent->ChildCount() - 1);
  const int lines = static_cast<int>(std::size(kHeights));
  now_number = std::min(now_number + 1, lines);
  line->Show(true);
  line->SetLocalPosition(kEntrance);
  line->SetPlace(0);
  line->Get<RewardCell>()->Show(FromLoot(drop.dropType, drop.drop_number));
  if (now_number < lines - 1) {
    MoveYTo(line, static_cast<float>(kHeights[lines - 2 - now_number]), kSlide);
    return;
  }
  for (int i = 0; i < lines; i++)
    MoveYTo(drop_obj_parent->Child(i), static_cast<float>(kHeights[i]), kSlide);
}
