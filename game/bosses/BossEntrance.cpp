#include "game/bosses/BossEntrance.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/PostProcess.h"
#include "engine/render/Visual.h"
#include "engine/time/Ease.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/MonsterBase.h"

REGISTER(BossEntrance, Component)

namespace {

constexpr float kLasts = 2.5f, kRises = .3f, kFades = .7f;  // seconds
constexpr float kChest = 3;                                 // units above the ground
constexpr float kBeside = .56f, kAbove = .36f;              // of the picture, from its middle
constexpr float kPart = .5f;                                // of the way to him
constexpr float kAside = 7, kAlong = 9;  // units: the leader stays well in the picture
constexpr float kBrighter = .25f;        // than the daylight

// So that both are seen.
vec3 LeanTo(vec3 boss, const CameraRig& rig) {
  const vec3 way = (boss - SoldierMgr::_instance->HandleOnGetCaptainPosition()) * kPart;
  const vec3 right = rig.object->Right(), up = glm::cross(right, kUp);
  return right * std::clamp(glm::dot(way, right), -kAside, kAside) +
         up * std::clamp(glm::dot(way, up), -kAlong, kAlong);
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
    began_ = Time::now;
  }
  const auto age = static_cast<float>(Time::now - began_);
  if (age >= kLasts || Get<MonsterBase>()->_is_death) return World::Destroy(this);
  Show(Eased(Smooth, std::min({age / kRises, (kLasts - age) / kFades, 1.f})));
}

void BossEntrance::Show(float part) const {
  Camera* camera = Camera::Main();
  if (!camera) return;
  if (PostProcess* picture = camera->Get<PostProcess>()) {
    picture->lit = object->Position() + kUp * kChest;
    picture->spotlight = part;
  }
  if (CameraRig* rig = camera->Get<CameraRig>(); rig && SoldierMgr::_instance)
    rig->lean = LeanTo(object->Position(), *rig) * part;
  for (Visual* visual : object->AllBelow<Visual>())
    visual->SetValue("_LightCol", vec4(vec3(1 + kBrighter * part), 1));
}

void BossEntrance::Disabled() {
  if (_onStage != this) return;
  Show(0);
  _onStage = nullptr;
}
