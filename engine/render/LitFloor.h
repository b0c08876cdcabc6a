// A cache of the lit floor: light and the shadows of everything static are drawn once into square
// tiles of a texture, when the camera first sees them. A frame adds only the moving shadows, and
// only to the tiles that have any.
#pragma once
#include <memory>
#include <vector>

#include "engine/render/FramedProgram.h"
#include "engine/render/View.h"

class ShadowMap;

class LitFloor {
 public:
  LitFloor();
  ~LitFloor();
  LitFloor(const LitFloor&) = delete;

  // Finds the visible tiles. False: too many, the floor has to be drawn without this cache.
  bool Look(const ViewPoint& camera, float aspect, const Frustum& eye);
  // Marks the tiles that get the shadow of a moving object; a sphere stands for it.
  void Darken(glm::vec3 middle, float radius, glm::vec3 sun);
  // Draws the missing tiles. `light` is a number that changes with the light.
  void Paint(const FloorPaint& floor, uint64_t light);
  void Shade(const ShadowMap& moving);  // draws the moving shadows for the marked tiles
  void Draw();

  static constexpr int kSquare = 4;  // units; so far it is painted beyond what is seen

 private:
  struct Cell {  // a square around what the camera sees
    glm::vec2 at;
    bool seen, shaded;
  };
  struct Square {  // of the painted texture, which goes round and round under the camera
    glm::ivec2 at{1 << 20};
    int floor = 0;
    uint64_t light = 0;
  };

  void Choose(bool shaded);  // of the cells in sight, to draw them
  void DrawOn(const gpu::Canvas& canvas, const FramedProgram& program);
  void DrawSent(const FramedProgram& program);

  FramedProgram paint_, calm_, shaded_, shade_;
  gpu::Texture colors_;  // of the same squares, before any light
  gpu::Canvas lit_;
  std::unique_ptr<gpu::Canvas> passing_;
  unsigned layout_, buffer_;
  glm::ivec2 first_{0}, count_{0};  // of the cells
  std::vector<Cell> cells_;
  std::vector<Square> squares_;
  std::vector<glm::vec4> sent_;
};
