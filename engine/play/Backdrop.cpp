#include "engine/play/Backdrop.h"

#include "engine/render/Gpu.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Sprite.h"

static constexpr float kHeight = 1280;  // units: the wall is as large as behind the menu

std::unique_ptr<gpu::Canvas> PaintBackdrop(glm::ivec2 window) {
  auto painted = std::make_unique<gpu::Canvas>(window.x, window.y, 0, false);
  painted->Clear({0, 0, 0, 1});
  const vec2 canvas(kHeight * window.x / window.y, kHeight);
  if (const std::unique_ptr<Sprite> wall = Sprite::Read("ui/wall")) {
    Painter painter;
    painter.Begin(window, canvas);
    wall->Draw(painter, {.origin = {0, canvas.y}}, canvas, {});
    painter.End();
  }
  return painted;
}
