#include "game/battle/scenery/SeeThrough.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/render/Figure.h"
#include "game/foundation/Distance.h"
#include "game/monsters/Prey.h"

REGISTER(SeeThrough, Component)

namespace {
constexpr float kFade = .25f;  // seconds
constexpr float kLeft = .55f;  // of the toy
}  // namespace

// The place on the ground that its top covers, and all between that and its foot.
bool SeeThrough::Hides(vec3 leader) const {
  const Camera* camera = height > 0 ? Camera::Main() : nullptr;
  const vec3 foot = object->Position(), look = camera ? camera->object->Forward() : -kUp;
  const vec3 behind = vec3(look.x, 0, look.z) * (height / std::max(-look.y, .1f));
  const float long2 = glm::dot(behind, behind);
  const float part = long2 > 0 ? Clamp01(glm::dot(leader - foot, behind) / long2) : 0;
  return Distance2(leader, foot + behind * part) < radius * radius;
}

void SeeThrough::Update() {
  const SceneObject* leader = Captain();
  const bool hides = leader && Hides(leader->Position());
  const float step = Time::delta / kFade, before = faded_;
  faded_ = Clamp01(faded_ + (hides ? step : -step));
  if (faded_ == before) return;
  for (Figure* toy : object->AllBelow<Figure>())
    toy->SetValue("_MainColor", vec4(1, 1, 1, Lerp(1.f, kLeft, faded_)));
}
