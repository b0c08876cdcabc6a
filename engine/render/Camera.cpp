/*
 * Turns an object's place, rotation and lens settings into a ViewPoint, and uses it to carry
 * points between the world, the viewport and the canvas. Rigs stand in a shared list while they
 * are enabled, and MoveAll goes through it in the Cameras phase. A rig works out the place it
 * wishes for afresh each time, from its target, so a moving target needs no further call.
 */
#include "engine/render/Camera.h"

#include <cmath>

#include "engine/animation/AnimatorGraph.h"
#include "engine/object/World.h"
#include "engine/render/Ground.h"
#include "engine/ui/Canvas.h"

REGISTER(Camera, Component)
REGISTER(CameraRig, Component)

namespace {

std::vector<CameraRig*> rigs;  // all that are on

constexpr float kOffTheFence = 9;  // units: whoever stands there is still above the stick

float Aspect() { return ui::ScreenSize().x / ui::ScreenSize().y; }

[[maybe_unused]] const bool rigsMove = World::AtPhase(Phase::Cameras, CameraRig::MoveAll);

// Clips zoom by it.
[[maybe_unused]] const bool zooms = AddAnimatedProperty(
    {.name = "zoom",
     .count = 1,
     .read =
         [](SceneObject& o) { return vec4(o.Get<Camera>() ? o.Get<Camera>()->fieldOfView : 0); },
     .write =
         [](SceneObject& o, vec4 value) {
           if (auto camera = o.Get<Camera>()) camera->fieldOfView = value.x;
         }});

}  // namespace

Camera* Camera::Main() {
  SceneObject* object = World::FirstWithTag("MainCamera");
  return object ? object->Get<Camera>() : nullptr;
}

ViewPoint Camera::Point() const {
  ViewPoint point;
  point.eye = object->Position();
  point.target = point.eye + object->Forward();
  point.up = object->Up();
  point.fieldOfView = fieldOfView;
  // Widens the vertical angle so that the horizontal one stays as on 9 : 16. The tangent of the
  // half angle is scaled, not the angle itself: on a 9 : 18 screen taller is 1.125, and 50 degrees
  // become about 55.4.
  if (const float taller = 9.f / 16 / Aspect(); keepsWidth && taller > 1)
    point.fieldOfView =
        glm::degrees(2 * std::atan(std::tan(glm::radians(fieldOfView / 2)) * taller));
  point.height = orthographic ? orthographicSize * 2 : 0;
  point.nearest = nearest;
  point.farthest = farthest;
  return point;
}

vec3 Camera::WorldToViewport(vec3 world) const { return Point().ToViewport(world, Aspect()); }
vec2 Camera::ViewportToScreen(vec2 viewport) { return viewport * ui::ScreenSize(); }
ViewPoint::Ray Camera::ScreenRay(vec2 screen) const {
  return Point().Through(screen / ui::ScreenSize(), Aspect());
}

void CameraRig::Created() {
  if (std::fabs(object->Position().y) < 1) object->Move(object->Forward() * -distance);
}

// Needs follow or aim to be set; follow wins. The point looked at is kept off the fences, lean
// included, before the step back along the view.
vec3 CameraRig::Wish() const {
  const SceneObject* at = follow ? follow : aim;
  return OffTheFences(at->Position() + lean) - object->Forward() * (distance + back);
}

vec3 CameraRig::OffTheFences(vec3 place) const {
  if (!ground_) ground_ = World::First<Ground>();
  const vec2 ahead(object->Forward().x, object->Forward().z);
  if (!ground_ || !ground_->solid || glm::length(ahead) < .01f) return place;
  for (const vec2 way : {glm::normalize(ahead), -glm::normalize(ahead)}) {
    // On a field 100 deep, looking straight along z at z = 45, 5 units are left of the 9, so the
    // place moves back to 41. A slanted view splits the margin between the axes; the second way
    // treats the opposite fence.
    const vec2 left = ground_->field / 2.f - glm::sign(way) * vec2(place.x, place.z);
    const vec2 back = glm::sign(way) * glm::max(kOffTheFence * glm::abs(way) - left, 0.f);
    place -= vec3(back.x, 0, back.y);
  }
  return place;
}

void CameraRig::Jump() {
  velocity_ = vec3(0);
  if (follow || aim) object->SetPosition(Wish());
}

void CameraRig::Move() {
  const Ref<SceneObject> target = follow ? follow : aim;
  if (!target) {
    // Forgetting it makes the next target count as new, so that the rig may jump there instead of
    // gliding.
    last_ = nullptr;
    return;
  }
  const bool isNew = !last_;  // the first target of a scene, or back from a flight of its own
  last_ = target;
  if (isNew && glm::distance(object->Position(), Wish()) > 20) return Jump();
  if (Time::delta > 0)
    object->SetPosition(SmoothDamp(object->Position(), Wish(), velocity_, lag, Time::delta));
}

void CameraRig::Enabled() { rigs.push_back(this); }
void CameraRig::Disabled() { std::erase(rigs, this); }

void CameraRig::MoveAll() {
  for (CameraRig* rig : rigs)
    if (!rig->IsGone()) World::Guard(*rig, "Move", [&] { rig->Move(); });
}

namespace ui {

vec2 ScreenPoint(SceneObject& object) {
  if (object.Above<Canvas>()) return vec2(object.Position());
  const Camera* camera = Camera::Main();
  return camera ? camera->WorldToScreen(object.Position()) : ScreenSize() * .5f;
}

}  // namespace ui
