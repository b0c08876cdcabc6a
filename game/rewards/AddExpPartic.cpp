#include "game/rewards/AddExpPartic.h"

#include "engine/time/Tween.h"
#include "game/foundation/ui/ToolControler.h"

REGISTER(AddExpPartic, Component)

void AddExpPartic::ShowThisLayer(SceneObject* start) {
  const auto placeOf = [&](SceneObject* thing) {
    return ToolControler::LocalPositonToLocalPosition(thing, object->Parent());
  };
  particObj->SetLocalPosition(placeOf(start));
  particObj->Show(true);
  MoveTo(particObj, placeOf(expPos), 1).Then(this, [this] { particObj->Show(false); });
}
