// One particle that flies from what paid out to what receives it, and hides.
#pragma once
#include "engine/object/Component.h"

class AddExpPartic : public Component {
 public:
  Ref<SceneObject> expPos;     // where it flies to when nobody tells
  Ref<SceneObject> particObj;  // what flies: this object itself, so that hidden ones are free again
  FIELDS(expPos, particObj)

  void ShowThisLayer(SceneObject* start);
};
