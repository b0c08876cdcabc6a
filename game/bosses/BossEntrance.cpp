#include "game/bosses/BossEntrance.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/PostProcess.h"
#include "engine/render/Visual.h"
#include "engine/time/Ease.h"
#include "game/monsters/MonsterBase.h"

REGISTER(BossEntrance, Component)

namespace {

constexpr float kLasts = 2.5f, kRises = .3f, kFades = .7f;  // seconds
constexpr float kChest = 3;                                 // units above the ground
constexpr float kBeside = .56f, kAbove = .36f;              // of the picture, from its middle
constexpr float kAside = 6, kAlong = 9;  // units from its middle: seen well, beside the HUD
constexpr float kFarthest = 1.4f;        // times the usual distance
constexpr float kBrighter = .25f;        // than the daylight

// So that both are seen, he and whom the camera follows, who may have fallen: it looks at the
// middle between them, and the farther they are apart, from the farther away.
void Lead(CameraRig& rig, vec3 boss, float part) {
  const vec3 way = rig.follow ? (boss - rig.follow->Position()) / 2.f : vec3(0);
  const vec3 right = rig.object->Right(), up = glm::cross(right, kUp);
  const float aside = glm::dot(way, right), along = glm::dot(way, up);
  const float away =
      std::clamp(std::max(std::abs(aside) / kAside, std::abs(along) / kAlong), 1.f, kFarthest);
  const vec2 most = vec2(kAside, kAlong) * away;
  rig.lean =
      part * (right * std::clamp(aside, -most.x, most.x) + up * std::clamp(along, -most.y, most.y));
  rig.back = part * (away - 1) * rig.distance;
}

}  // namespace

bool BossEntrance::MayBegin() const {
  const MonsterBase* boss = Get<MonsterBase>();
  const Camera* camera = Camera::Main();
  if (_onStage || !camera || !boss->IsAwake() || !boss->_is_reward) return false;  // no copy of him
  const vec3 at = camera->WorldToViewport(object->Position() + kUp * kChest) - .5f;
  return std::abs(at.x) < kBeside && std::abs(at.y) < kAbove;
}

void BossEntrance::Update() {
  if (_onStage != this) {
    if (!MayBegin()) return;
    _onStage = this;
  }
  age_ += Time::unscaledDelta;
  if (age_ >= kLasts || Get<MonsterBase>()->_is_death) return World::Destroy(this);
  Show(Eased(Smooth, std::min({age_ / kRises, (kLasts - age_) / kFades, 1.f})));
}

void BossEntrance::Show(float part) const {
  Camera* camera = Camera::Main();
  if (!camera) return;
  if (PostProcess* picture = camera->Get<PostProcess>()) {
    picture->lit = object->Position() + kUp * kChest;
    picture->spotlight = part;
  }
  if (CameraRig* rig = camera->Get<CameraRig>()) Lead(*rig, object->Position(), part);
  for (Visual* visual : object->AllBelow<Visual>())
    visual->SetValue("_LightCol", vec4(vec3(1 + kBrighter * part), 1));
}

void BossEntrance::Disabled() {
  if (_onStage != this) return;
  Show(0);
  _onStage = nullptr;
}
