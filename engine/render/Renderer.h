// Draws a View: shadows, ground, figures, quads, and the soft edges of the macro lens.
// Several views may go into one frame, each into a rectangle of its own with a depth of its own:
// the battle behind the menus, then figures within them.
//
// The CPU renderer pays for triangles and for every value handed from corner to pixel, hardly for
// draw calls. So battle figures are lit at their corners, shadow included, and pass on one colour;
// close figures are lit at every pixel. Both use one formula.
#pragma once
#include <glm/glm.hpp>
#include <memory>

#include "engine/render/Gpu.h"
#include "engine/render/View.h"

class Renderer {
 public:
  Renderer();  // needs an open gpu::Context
  ~Renderer();

  struct Target {
    unsigned framebuffer = 0;  // 0: the window
    glm::ivec4 area;           // x, y from the lower left, width, height
  };
  static Target Whole(const gpu::Canvas& canvas);

  // What was drawn in the area before stays where the view shows nothing.
  void Draw(const View& view, const Target& target);

  void PrepareFloor();  // what the first floor needs, ahead of it
  void Forget();        // all models it has drawn: they leave the card

  struct Cost {
    int triangles = 0, shadowTriangles = 0, draws = 0, matrices = 0;
  };
  const Cost& LastCost() const;

 private:
  class Work;
  std::unique_ptr<Work> work_;
};
