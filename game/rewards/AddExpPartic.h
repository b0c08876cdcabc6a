// One star of experience: it flies from what paid out to what receives it, and hides.
#pragma once
#include <functional>

#include "engine/object/Component.h"

class AddExpPartic : public Component {
 public:
  Ref<SceneObject> expPos;     // where it flies to when nobody tells
  Ref<SceneObject> particObj;  // what flies: this object itself, so that hidden ones are free again
  FIELDS(expPos, particObj)

  using Call = std::function<void()>;
  void ShowThisLayer(SceneObject* start, Call arrived = {}) { Fly(start, expPos, arrived); }
  void Fly(SceneObject* start, SceneObject* end, Call arrived);
};
