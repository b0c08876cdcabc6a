#include "game/battle/scenery/SceneWeatherControl.h"

#include "engine/object/World.h"
#include "engine/render/Light.h"
#include "game/battle/scenery/SceneLightManager.h"
#include "game/battle/scenery/ScenesMatManager.h"

REGISTER(SceneWeatherControl, Component)

namespace {

constexpr size_t kWeathers = 4, kDiurnals = 3;  // the scene must have them all, else none counts

Light* Sun() {
  SceneObject* sun = World::FirstWithTag("MainLight");
  return sun ? sun->Get<Light>() : nullptr;
}

}  // namespace

void IWeatherState::StartWeatherVar() const {
  ScenesMatManager::SetSceneMat(mats, snowCol, snowPow);
  if (weatherParticle)
    ScenesMatManager::InstanceParticle(weatherParticle, World::FirstWithTag("MainCamera"));
  if (Light* sun = Sun()) {
    sun->sunshine = sunshine;
    sun->fog = fog;
  }
}

void IDiurnalState::StartDiurnalVar() const {
  ScenesMatManager::VignetSet(ppr, vignetColor, vignetPow);
  ScenesMatManager::SetSceneMat(mats, lightColor, saturation, brightness, contrast);
  if (Light* sun = Sun(); sun && !light.empty()) sun->Use(light);
  if (auto* street = World::First<SceneLightManager>()) street->Switch(lamps);
}

void SceneWeatherControl::Created() {
  if (!Weathers.empty()) currWeather = &Weathers[0];
  if (Diurnals.size() > 1) currDiurnal = &Diurnals[1];
}

void SceneWeatherControl::SetWeather(int weather, int diurnal) {
  weatherClass = static_cast<WeatherClass>(weather);
  diurnalClass = static_cast<DiurnalClass>(diurnal);
  if (Weathers.size() == kWeathers && weather >= 0 && weather < 4) currWeather = &Weathers[weather];
  if (Diurnals.size() == kDiurnals && diurnal >= 1 && diurnal <= 3)
    currDiurnal = &Diurnals[diurnal - 1];
  if (currDiurnal) currDiurnal->StartDiurnalVar();
  if (currWeather) currWeather->StartWeatherVar();
}
