// The floor of a scene with the props that nobody runs into: a recipe of content/world/scenes.
// Figures marked `still` shade it as its own props do.
#pragma once
#include <memory>
#include <string>

#include "engine/render/Visual.h"

struct Scenery;

class Ground : public Visual {
 public:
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
