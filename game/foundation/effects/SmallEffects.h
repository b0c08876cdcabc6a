// Components of a line or two that scenes and effect templates carry.
#pragma once
#include "engine/object/Component.h"

class VerticalLayout;

// Hides its object 5 s after each time it was shown: what a fire ball leaves behind.
class FireBoomDelete : public Component {
 public:
  void Enabled() override;

 private:
  Routine HideLater();
};

// A turntable for models on show.
class ModelRotate : public Component {
 public:
  float speed = 0;          // degrees a frame
  vec3 direction{0, 1, 0};  // the axis, in the object's own space
  FIELDS(speed, direction)
  void Update() override { object->Turn(direction, speed); }
};

// The two ends of a flash, which the FXLine beside it draws.
class Lightning : public Component {
 public:
  Ref<SceneObject> StartPosition, EndPostion;
  FIELDS(Optional(StartPosition), Optional(EndPostion))
  void Update() override;
};

// Keeps the stage map clear of the bars above and below; tall screens have a higher one below.
class FitMapContent : public Component {
 public:
  Ref<VerticalLayout> verticalLayoutGroup;
  FIELDS(verticalLayoutGroup)
  void Started() override;
  static vec4 PaddingFor(vec2 screen);  // left, top, right, bottom
};
