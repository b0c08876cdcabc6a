#include "game/battle/scenery/SeeThrough.h"

#include "engine/render/Figure.h"
#include "game/foundation/Distance.h"
#include "game/monsters/Prey.h"

REGISTER(SeeThrough, Component)

namespace {
constexpr float kFade = .25f;  // seconds
constexpr float kLeft = .55f;  // of the toy
}  // namespace

void SeeThrough::Update() {
  const SceneObject* leader = Captain();
  const bool hides = leader && Distance2(leader->Position(), object->Position()) < radius * radius;
  const float step = Time::delta / kFade, before = faded_;
  faded_ = Clamp01(faded_ + (hides ? step : -step));
  if (faded_ == before) return;
  for (Figure* toy : object->AllBelow<Figure>())
    toy->SetValue("_MainColor", vec4(1, 1, 1, Lerp(1.f, kLeft, faded_)));
}
