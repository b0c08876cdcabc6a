// What a window shows beside the picture, where it is wider or higher than the game's screen.
#pragma once
#include <glm/glm.hpp>
#include <memory>

namespace gpu {
class Canvas;
}

glm::vec3 LightBeside();  // what falls on it
std::unique_ptr<gpu::Canvas> PaintBackdrop(glm::ivec2 window, glm::vec3 light);
