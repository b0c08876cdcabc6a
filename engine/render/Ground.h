// The floor of a scene with the props that nobody runs into: a recipe of content/world/scenes.
// Figures marked `still` shade it as its own props do.
#pragma once
#include <array>
#include <memory>
#include <string>

#include "engine/render/Visual.h"

struct Scenery;

// Who walks through the scene: plants that bend lean away from them.
struct Treading {
  size_t count = 0;
  std::array<vec3, 100> places;
};

class Ground : public Visual {
 public:
  static inline Treading treading;

  std::string scene = "city";
  FIELDS(scene)
  Ground();
  ~Ground() override;
  void Show(View& view, const Frustum& seen) override;

 private:
  void Paint();
  struct Painted;
  std::unique_ptr<Painted> painted_;
};
