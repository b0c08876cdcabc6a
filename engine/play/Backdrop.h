// What a window shows beside the picture, where it is wider or higher than the game's screen.
#pragma once
#include <glm/glm.hpp>
#include <memory>

namespace gpu {
class Canvas;
}

class Backdrop {
 public:
  ~Backdrop();
  // Fills what is bound now, around the picture's place (x, y, width, height). `stays`: it is still
  // there in the next frames, and costs nothing then.
  void Draw(glm::ivec2 window, glm::ivec4 picture, bool stays);

 private:
  void Paint();
  glm::ivec2 window_{0};
  glm::ivec4 picture_{0};
  int drawn_ = 0;                         // times, since either changed
  std::unique_ptr<gpu::Canvas> painted_;  // while it is needed
};
