// Fills the bars beside the game's picture when the window has another aspect ratio.
#pragma once
#include <glm/glm.hpp>
#include <memory>

namespace gpu {
class Canvas;
}

glm::vec3 LightBeside();  // the colour of the scene's light on it
// page: the picture's place in the window: x, y, width, height.
std::unique_ptr<gpu::Canvas> PaintBackdrop(glm::ivec2 window, glm::ivec4 page, glm::vec3 light);
