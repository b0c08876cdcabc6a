#include "game/rewards/AddExpPartic.h"

#include "engine/time/Tween.h"

REGISTER(AddExpPartic, Component)

void AddExpPartic::ShowThisLayer(SceneObject* start) {
  const SceneObject* space = object->Parent();
  const auto placeOf = [&](SceneObject* thing) { return space ? space->ToLocal(thing->Position()) : vec3(0); };
  particObj->SetLocalPosition(placeOf(start));
  particObj->Show(true);
  MoveTo(particObj, placeOf(expPos), 1).Then([flying = particObj] { flying->Show(false); });
}
