#include "engine/render/Light.h"

#include "engine/object/World.h"

REGISTER(Light, Component)

void Light::Created() { Use(set); }

void Light::Use(std::string name) {
  set = std::move(name);
  object->SetForward(-LightSet::Named(set).towardsSun);
}

LightSet Light::Values() const {
  LightSet values = LightSet::Named(set);
  values.towardsSun = -object->Forward();
  const vec3 color(tint.r, tint.g, tint.b);
  values.sun *= color * sunshine;
  values.sky *= color;
  values.fog *= color;
  if (fog.y > 0) values.fogStart = fog.x, values.fogEnd = fog.y;
  return values;
}

LightSet Light::Current() {
  const SceneObject* sun = World::FirstWithTag("MainLight");
  const Light* light = sun ? sun->Get<Light>() : nullptr;
  return light ? light->Values() : LightSet::Named("city");
}
