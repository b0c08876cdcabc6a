#include "engine/physics/Collider.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/physics/Physics.h"

REGISTER(Collider, Component)
REGISTER(SphereCollider, Collider)
REGISTER(BoxCollider, Collider)
REGISTER(CapsuleCollider, Collider)
REGISTER(CharacterCapsule, CapsuleCollider)
REGISTER(FlyingBody, Component)

void Collider::Enabled() { Physics::Add(*this); }
void Collider::Disabled() { Physics::Remove(*this); }

Collider::Making Collider::Now() const {
  return {
      &object->tag(), object->Components().size(), object->layer(), also_on, trigger, swept, center,
      SizeAt(vec3(1))};
}

Volume Collider::Place() const {
  const mat4& matrix = object->Matrix();
  Volume volume;
  vec3 scale;
  for (int i = 0; i < 3; ++i) {
    const vec3 axis(matrix[i]);
    scale[i] = glm::length(axis);
    if (scale[i] > 0) volume.turn[i] = axis / scale[i];
  }
  const Size size = SizeAt(scale);
  volume.half = size.half;
  volume.radius = size.radius;
  volume.centre = vec3(matrix * vec4(center, 1));
  return volume;
}

Body Collider::Describe() const {
  Body body;
  body.owner = object;
  body.number = static_cast<uint32_t>(object->Number());
  body.volume = Place();
  body.layer = static_cast<uint8_t>(object->layer() & 31);
  body.also_on = also_on >= 0 ? 1u << (also_on & 31) : 0;
  body.tag = Physics::TagNumber(object->tag());
  body.solid = !trigger;
  body.character = IsCharacter();
  body.swept = swept;
  for (const Component* c : object->Components())
    body.listens |= (c->Class().callbacks & kHearsContacts) != 0;
  return body;
}

SphereCollider::Size SphereCollider::SizeAt(vec3 scale) const {
  return {vec3(0), radius * glm::max(scale.x, glm::max(scale.y, scale.z))};
}

BoxCollider::Size BoxCollider::SizeAt(vec3 scale) const {
  return {glm::abs(size * scale) * 0.5f, 0};
}

CapsuleCollider::Size CapsuleCollider::SizeAt(vec3 scale) const {
  const float round = radius * glm::max(scale.x, scale.z);
  return {{0, glm::max(height * scale.y * 0.5f - round, 0.0f), 0}, round};
}

vec3 CharacterCapsule::PlaceAfter(vec3 from, vec3 by) const {
  const CollisionWorld& world = Physics::Bodies();
  Body body = Describe();
  body.volume.centre += from - object->Position();
  const float room = std::clamp(radius + elbows - body.volume.radius, 0.f, elbows);
  body.volume.radius += room;
  body.volume.half.y -= room;
  return from + world.Slide(body, by, {});
}

void CharacterCapsule::Move(vec3 by) { object->SetPosition(PlaceAfter(object->Position(), by)); }

void FlyingBody::PhysicsStep() { object->Move(velocity * Time::kStep); }
