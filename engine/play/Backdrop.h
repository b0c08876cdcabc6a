// What a window shows beside the picture, where it is wider or higher than the game's screen.
#pragma once
#include <glm/glm.hpp>
#include <memory>

namespace gpu {
class Canvas;
}

std::unique_ptr<gpu::Canvas> PaintBackdrop(glm::ivec2 window);
