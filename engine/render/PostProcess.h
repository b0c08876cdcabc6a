// What happens to the finished picture of a scene: a profile on the main camera. Without one the
// light set alone decides; one that is switched off leaves its corners bright, too.
#pragma once
#include <memory>
#include <string>

#include "engine/object/Component.h"
#include "engine/render/Palette.h"

struct PostProcessProfile {
  template <class T>
  struct Setting {  // counts only when it overrides
    T value{};
    bool overrides = false;
    void Override(T other) { value = other, overrides = true; }
    T Or(T otherwise) const { return overrides ? value : otherwise; }
  };
  struct Vignette {
    Setting<float> intensity{.35f}, smoothness{.5f};
    Setting<bool> rounded;
    Setting<Color> color{{0, 0, 0, 1}};
  };
  struct ColorGrading {
    Setting<float> saturation, brightness, contrast;  // -100 to 100, 0 changes nothing
    Setting<Color> filter;
  };
  std::unique_ptr<Vignette> vignette = std::make_unique<Vignette>();  // either may be missing
  std::unique_ptr<ColorGrading> grading = std::make_unique<ColorGrading>();

  void Apply(LightSet& light) const;
  static std::unique_ptr<PostProcessProfile> Read(const std::string& path);  // for Load
};

class PostProcess : public Component {
 public:
  const PostProcessProfile* profile = nullptr;
  FIELDS(profile)

  // Light on one place of the world, as on a stage: all others are darker, the farther the more.
  vec3 lit{0};
  float spotlight = 0;  // 0 to 1
  void Apply(LightSet& light) const;
};
