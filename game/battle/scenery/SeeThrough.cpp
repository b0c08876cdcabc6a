#include "game/battle/scenery/SeeThrough.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/render/Figure.h"
#include "game/foundation/Distance.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"

REGISTER(SeeThrough, Component)

namespace {
constexpr float kFade = .25f;  // seconds
constexpr float kLeft = .4f;   // of the toy
}  // namespace

// The place at his height that its top covers, and all between that and the one below its foot.
bool SeeThrough::Hides(vec3 hero) const {
  const Camera* camera = height > 0 ? Camera::Main() : nullptr;
  const vec3 look = camera ? camera->object->Forward() : -kUp;
  const vec3 slant = vec3(look.x, 0, look.z) / std::max(-look.y, .1f), behind = slant * height;
  const float above = object->Position().y - hero.y;
  const vec3 foot = object->Position() + (slant - kUp) * above;
  const float long2 = glm::dot(behind, behind);
  const float part = long2 > 0 ? Clamp01(glm::dot(hero - foot, behind) / long2) : 0;
  return Distance2(hero, foot + behind * part) < radius * radius;
}

void SeeThrough::Update() {
  const bool hides = std::ranges::any_of(SoldierMgr::Squad(), [this](const RoleController* hero) {
    return (height > 0 || SoldierMgr::IsCaptain(*hero->object)) && Hides(hero->object->Position());
  });
  const float step = Time::delta / kFade, before = faded_;
  faded_ = Clamp01(faded_ + (hides ? step : -step));
  if (faded_ == before) return;
  for (Figure* toy : object->AllBelow<Figure>())
    toy->SetValue("_MainColor", vec4(1, 1, 1, Lerp(1.f, kLeft, faded_)));
}
