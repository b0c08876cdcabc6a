// Beams whose pattern runs along them.
#pragma once
#include "engine/render/Marks.h"

// From its own object to a target: blood that is drained, a drone's shot, shocks between towers.
class FXLine : public Component {
 public:
  int uvSpeed = 3;
  Ref<SceneObject> targetObj;          // none: no beam
  Ref<SceneObject> emissionFX, hitFX;  // effects at both ends, both or neither
  FIELDS(uvSpeed, Optional(targetObj), Optional(emissionFX), Optional(hitFX))

  void Update() override;
};

// Only moves the pattern of a line that somebody else draws.
class LineRenderAnim : public Component {
 public:
  int uvSpeed = 3;
  FIELDS(uvSpeed)
  void Update() override;
};
