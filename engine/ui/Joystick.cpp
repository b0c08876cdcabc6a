#include "engine/ui/Joystick.h"

#include <cmath>

#include "engine/object/Register.h"

REGISTER(Joystick, Touchable)

namespace {
constexpr float kSprings = 0.04f;  // seconds for two thirds of its way
}

void Joystick::Created() {
  current_ = this;
  if (ring) rest_ = vec2(ring->LocalPosition());
}

float Joystick::Axis(std::string_view name) {
  const Joystick* joystick = current_.get();
  if (!joystick || !joystick->IsRunning()) return 0;
  return name == "Horizontal" ? joystick->push_.x : name == "Vertical" ? joystick->push_.y : 0;
}

void Joystick::RemoveAllHandlers() {
  for (Event<>* event : {&pressUp, &pressDown, &pressLeft, &pressRight}) event->RemoveAll();
}

void Joystick::Enabled() {
  Show();
  if (ring) ring->Show(true);
}

void Joystick::Disabled() {
  if (ring && !IsEnabled()) ring->Show(false);  // a stick that does nothing is not shown
  held_ = false;
  push_ = vec2(0);
}

void Joystick::Update() {
  if (!held_) push_ = ui::KeyPush();
  Show();
  if (push_.y > 0) pressUp();
  if (push_.y < 0) pressDown();
  if (push_.x < 0) pressLeft();
  if (push_.x > 0) pressRight();
}

void Joystick::Pressed(const Pointer& pointer) {
  if (held_) return;  // one finger leads, the others rest
  held_ = true;
  finger_ = pointer.finger;
  middle_ = pointer.position;
  push_ = vec2(0);
  if (ring) ring->SetPosition(vec3(middle_, ring->Position().z));
}

void Joystick::Moved(const Pointer& pointer) {
  if (pointer.finger != finger_) return;
  push_ = (pointer.position - middle_) / reach;
  if (const float length = glm::length(push_); length > 1) push_ /= length;
}

void Joystick::Released(const Pointer& pointer) {
  if (pointer.finger != finger_) return;
  held_ = false;
  push_ = vec2(0);
}

// Under a finger it is where that is; let go, or led by keys, it springs to its place.
void Joystick::Show() {
  const float way = held_ ? 1 : 1 - std::exp(-Time::unscaledDelta / kSprings);
  const auto spring = [way](SceneObject* part, vec2 place) {
    if (part) part->SetLocalPosition(vec3(glm::mix(vec2(part->LocalPosition()), place, way), 0));
  };
  spring(knob.get(), push_ * reach);
  if (!held_) spring(ring.get(), rest_);
}
