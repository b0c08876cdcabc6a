// Weather and time of day of a battle: the stage names one of each when it starts, and they stay.
#pragma once
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/render/Material.h"
#include "engine/render/PostProcess.h"

enum class WeatherClass { Clear, Rain, Snow, SandStorm };
enum class DiurnalClass { Noon = 1, Dusk, Night };

// What a kind of weather does to the scene.
struct IWeatherState {
  std::vector<const Material*> mats;  // of the ground and what stands on it
  Color snowCol{.93f, .95f, 1, 1};
  float snowPow = 0;                 // how much of it lies there
  Ref<SceneObject> weatherParticle;  // falls where the camera looks; may be none
  float sunshine = 1;                // what the clouds let through
  vec2 fog{0};  // depths where it begins and hides everything; 0: no more than always
  FIELDS(mats, snowCol, snowPow, Optional(weatherParticle), sunshine, fog)

  void StartWeatherVar() const;
};

// What the hour does to it.
struct IDiurnalState {
  std::vector<const Material*> mats;
  const PostProcessProfile* ppr = nullptr;
  std::string light;  // a light set of the palette
  Color lightColor;
  float saturation = 1, brightness = 1, contrast = 1;
  Color vignetColor{0, 0, 0, 1};
  float vignetPow = .35f;
  bool lamps = false;  // street lamps burn
  FIELDS(mats, ppr, light, lightColor, saturation, brightness, contrast, vignetColor, vignetPow,
         lamps)

  void StartDiurnalVar() const;
};

class SceneWeatherControl : public Component {
 public:
  WeatherClass weatherClass{};
  DiurnalClass diurnalClass{};
  std::vector<IWeatherState> Weathers;  // clear, rain, snow, sand storm
  std::vector<IDiurnalState> Diurnals;  // noon, dusk, night
  FIELDS(weatherClass, diurnalClass, Weathers, Diurnals)

  const IWeatherState* currWeather = nullptr;
  const IDiurnalState* currDiurnal = nullptr;

  void Created() override;  // clear, at dusk
  void SetWeather(int weather, int diurnal);
};
