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
  // The picture's place: x, y, width, height. Around it nothing is drawn again unless another
  // window had covered it. False: this window has no such memory, or other colours.
  bool Show(SDL_Window* window, const gpu::Canvas& picture, glm::ivec4 area, bool isUncovered);

 private:
  Stretch stretch_;
  std::vector<uint32_t> read_;
  glm::ivec4 area_{0};  // with the backdrop around it
  glm::vec3 light_{1};  // on that
};
