/*
 * FXLine redraws its beam in every update as two points, its own object and the target, while both
 * components move the texture through the same function of time.
 */
#include "game/foundation/effects/FXLine.h"

REGISTER(FXLine, Component)
REGISTER(LineRenderAnim, Component)

namespace {
void MovePattern(Visual& visual, int speed) {
  visual.OwnMaterial().SetVector("_MainTex", vec4(-Time::now * speed, 1, 0, 0));
}
}  // namespace

void FXLine::Update() {
  Line* line = Get<Line>();
  if (!line) return;
  // Without a target the old points have to go, or the last beam would stay.
  if (!targetObj) return line->points.clear();
  const vec3 from = object->Position(), to = targetObj->Position();
  if (emissionFX && hitFX) {
    emissionFX->SetPosition(from);
    hitFX->SetPosition(to);
  }
  MovePattern(*line, uvSpeed);
  line->points = {from, to};
}

void LineRenderAnim::Update() {
  if (Visual* visual = Get<Visual>()) MovePattern(*visual, uvSpeed);
}
