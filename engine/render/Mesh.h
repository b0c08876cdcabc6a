// A model as triangles, a piece for every bone, with the light that neighbours leave baked into the
// corners. Making one takes 2 ms for battle and 12 ms for close views: finished ones are kept on
// disk.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/render/Model.h"

// Small: of a battle in a small picture, as machines without a graphics card show it. Limbs are
// simpler there, and throw no shadow.
enum class Detail { Small, Battle, Close };

struct MeshVertex {
  glm::vec3 position;
  int8_t normal[3];
  int8_t open;  // light left by neighbours, 1 to 127; negative: takes the figure's dye
  uint8_t color[3];
  uint8_t look;  // 1 polished, 128 matt, 255 glowing
};

struct MeshPiece {
  uint32_t firstIndex = 0, indexCount = 0, firstVertex = 0;
};

struct Mesh {
  std::vector<MeshVertex> vertices;
  std::vector<uint32_t> indices;          // count from the piece's first vertex
  std::vector<MeshPiece> pieces, shadow;  // one a bone; what is seen, what throws the shadow
  float height = 0, reach = 0;            // at rest, above the ground and from the middle axis

  static Mesh Make(const Model& model, Detail detail);  // any thread
  static Mesh Load(const Model& model, Detail detail);  // from the cache, or made and put there
  static uint64_t PrintOf(const Model& model, Detail detail);  // of everything it is made from
};
