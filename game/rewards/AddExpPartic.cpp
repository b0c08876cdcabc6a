#include "game/rewards/AddExpPartic.h"

#include "engine/time/Tween.h"
#include "game/foundation/ui/ToolControler.h"

REGISTER(AddExpPartic, Component)

void AddExpPartic::Fly(SceneObject* start, SceneObject* end, Call arrived) {
  particObj->SetPosition(ToolControler::PlaceInSight(start));
  particObj->Show(true);
  MoveWorldTo(particObj, end->Position(), 1).Then(this, [this, arrived] {
    particObj->Show(false);
    if (arrived) arrived();
  });
}
