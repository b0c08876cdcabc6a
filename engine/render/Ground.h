// The floor of a scene and what stands on it: a recipe of content/world/scenes. Figures marked
// `still` shade it as its own props do.
#pragma once
#include <array>
#include <memory>
#include <string>

#include "engine/render/Visual.h"

struct Bulk;

// Who walks through the scene: plants that bend lean away from them.
struct Treading {
  size_t count = 0;
  std::array<vec3, 100> places;
};

// A recipe of content/world/scenes as a pattern that repeats and darkens the floor.
struct GroundMask {
  std::string pattern;        // none: no mask
  vec2 tiling{1}, offset{0};  // how often it fits; parts of it that it is moved by
};

class Ground : public Visual {
 public:
  static inline Treading treading;

  std::string scene = "city";
  bool solid = false;  // for battles: it can be walked on, and what stands in the way is an object
                       // below this one, with a collider, which can be seen through
  vec2 field{0};       // if solid: how far one can walk, from fence to fence
  GroundMask mask;     // before it is drawn for the first time
  FIELDS(scene, solid)
  Ground();
  ~Ground() override;
  void Created() override;
  void Show(View& view, const Frustum& seen) override;

 private:
  void Plan();
  void FindStill();
  SceneObject* Solid(const char* name, int layer, vec3 at, float turn, const Bulk& bulk);
  struct Painted;
  std::unique_ptr<Painted> painted_;
};
