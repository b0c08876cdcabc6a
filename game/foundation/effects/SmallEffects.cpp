/*
 * Small behaviours: a timed hide, a flash that hands its ends to the FXLine on its object, and
 * padding for the map list chosen by the screen's shape.
 */
#include "game/foundation/effects/SmallEffects.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "game/foundation/effects/FXLine.h"

REGISTER(FireBoomDelete, Component)
REGISTER(ModelRotate, Component)
REGISTER(Lightning, Component)
REGISTER(FitMapContent, Component)

void FireBoomDelete::Enabled() { StartRoutine(&FireBoomDelete::HideLater); }

Routine FireBoomDelete::HideLater() {
  co_await Seconds(5);
  object->Show(false);
}

void Lightning::Update() {
  if (StartPosition) object->SetPosition(StartPosition->Position());
  Get<FXLine>()->targetObj = EndPostion;
}

vec4 FitMapContent::PaddingFor(vec2 screen) {
  // 1080 x 1920 gives 1.778 and keeps 128 below; 1080 x 2340 gives 2.17 and gets 230.
  const bool tall = screen.y / screen.x > 1.78f;
  return {0, 128, 0, tall ? 230 : 128};
}

void FitMapContent::Started() { verticalLayoutGroup->padding = PaddingFor(ui::ScreenSize()); }
