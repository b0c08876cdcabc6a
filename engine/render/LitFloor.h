// The floor of a place with its light and the shadows of all that never moves. Squares of it are
// painted when they come into sight; a picture then adds only the shadows that move, and only where
// there are any.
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

  // Finds the part in sight. False: it is too large, the floor has to be drawn without this.
  bool Look(const ViewPoint& camera, float aspect, const Frustum& eye);
  // A moving thing, as a sphere, throws a shadow.
  void Darken(glm::vec3 middle, float radius, glm::vec3 sun);
  // The squares that are missing; every other light is another number.
  void Paint(const FloorPaint& floor, uint64_t light);
  void Shade(const ShadowMap& moving);  // where something moving throws a shadow, as finely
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
