#include "engine/play/Backdrop.h"

#include "engine/object/World.h"
#include "engine/render/Gpu.h"
#include "engine/render/Light.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Sprite.h"

// The street's light, which fades towards the picture's sides. The menu's picture has no such
// shade: it hangs on this wall.
glm::vec3 LightBeside() {
  constexpr float kOfCorners = .7f;  // a side is less dark
  const LightSet light = Light::Current();
  if (!World::FirstWithTag("MainLight") || light.vignette == 0) return glm::vec3(1);
  return light.Floor(glm::vec3(1)) * (1 - kOfCorners * light.vignette);
}

std::unique_ptr<gpu::Canvas> PaintBackdrop(glm::ivec2 window, glm::ivec4 page, glm::vec3 light) {
  auto painted = std::make_unique<gpu::Canvas>(window.x, window.y, 0, false);
  painted->Clear({0, 0, 0, 1});
  const float unit = static_cast<float>(page.z) / 720;
  const vec2 canvas = vec2(window) / unit, corner = vec2(page) / unit;
  if (const std::unique_ptr<Sprite> wall = Sprite::Read("ui/wall")) {
    Painter painter;
    painter.Begin(window, canvas);
    constexpr float kPegs = 48;  // they go on as on the page
    const vec2 beyond = glm::mod(-corner, kPegs);
    wall->Draw(painter, {.origin = {-beyond.x, canvas.y + beyond.y}}, canvas + beyond,
               {.tint = {light.r, light.g, light.b, 1}});
    painter.End();
  }
  return painted;
}
