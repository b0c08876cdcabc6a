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
  void Draw(glm::ivec2 window);  // fills what is bound now

 private:
  std::unique_ptr<gpu::Canvas> painted_;  // once for each size of the window
};
