// The paints of the toy world and the lights they are seen in, by name (content/world/palette.xml).
#pragma once
#include <glm/glm.hpp>
#include <string_view>

struct Paint {
  glm::vec3 rgb{1, 0, 1};  // as on the screen; missing paint shouts
  float look = 0;          // -1 polished, 0 matt, 1 glowing
  bool dye = false;        // takes the colour given when the figure is placed

  static Paint Named(std::string_view name);  // or six hexadecimal digits
};

// Linear values; above 1 is allowed.
struct LightSet {
  glm::vec3 towardsSun{.45f, 1, -.35f};
  glm::vec3 sun{1.5f, 1.28f, .98f}, sky{.42f, .5f, .68f}, earth{.36f, .28f, .24f};
  glm::vec3 fog{.72f, .66f, .62f};
  float fogStart = 55, fogEnd = 110;  // depth from the camera
  float exposure = 1, saturation = 1.08f, vignette = .35f;
  glm::vec3 vignetteColor{0};  // of the picture's corners
  glm::vec2 brightest{0};      // they are dark around this place, counted from the middle,
  float darkest = 1;           // ... and lose so much of their light at most

  static const LightSet& Named(std::string_view name);  // "city", "city.dusk", "city.night", ...
  // What a level floor of this colour looks like on the screen, for backgrounds that run on from
  // it.
  glm::vec3 Floor(glm::vec3 rgb) const;
};
