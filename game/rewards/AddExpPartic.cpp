#include "game/rewards/AddExpPartic.h"

#include "engine/time/Tween.h"

REGISTER(AddExpPartic, Component)

void AddExpPartic::Fly(SceneObject* start, SceneObject* end, Call arrived) {
  particObj->SetPosition(start->Position());
  particObj->Show(true);
  MoveWorldTo(particObj, end->Position(), 1).Then(this, [this, arrived] {
    particObj->Show(false);
    if (arrived) arrived();
  });
}
