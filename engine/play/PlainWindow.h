// A window without a graphics card. OpenGL would stretch the picture slowly and hand on the whole
// window, so pictures go straight into the window's memory.
#pragma once
#include <cstdint>
#include <glm/glm.hpp>
#include <vector>

#include "engine/render/Stretch.h"

struct SDL_Window;
namespace gpu {
class Canvas;
}

class PlainWindow {
 public:
  // The picture's place: x, y, width, height. False: this window has no such memory.
  bool Show(SDL_Window* window, const gpu::Canvas& picture, glm::ivec4 area);

 private:
  Stretch stretch_;
  std::vector<uint32_t> read_;
  glm::ivec4 area_{0};  // with the backdrop around it
  double wholeAt_ = 0;  // seconds; when all of the window was shown
};
