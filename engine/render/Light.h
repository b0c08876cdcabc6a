// The sun of a scene, on the object tagged "MainLight". Its colours, the sky and the fog come from
// a light of content/world/palette.xml; the object's forward vector is where the sunlight goes.
#pragma once
#include <string>

#include "engine/object/Component.h"
#include "engine/render/Palette.h"

class Light : public Component {
 public:
  std::string set = "city";  // "forest.dusk", ...
  float sunshine = 1;        // what clouds let through
  vec2 fog{0};             // depths where it begins and hides everything; 0: as the light set says
  Color tint{1, 1, 1, 1};  // of sun, sky and fog
  FIELDS(set, sunshine, fog, tint)

  void Created() override;     // turns the object as the light set says
  void Use(std::string name);  // another time of day
  LightSet Values() const;

  static LightSet Current();  // of the scene; daylight in the city when it has none
};
