#include "engine/play/Backdrop.h"

#include <epoxy/gl.h>

#include "engine/render/Gpu.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Sprite.h"

namespace {
constexpr float kHeight = 1280;  // units: the wall is as large as behind the menu
}

Backdrop::~Backdrop() = default;

void Backdrop::Draw(glm::ivec2 window) {
  GLint target;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &target);
  if (!painted_ || painted_->Width() != window.x || painted_->Height() != window.y) {
    painted_ = std::make_unique<gpu::Canvas>(window.x, window.y);
    painted_->Bind();
    painted_->Clear({0, 0, 0, 1});
    const vec2 canvas(kHeight * window.x / window.y, kHeight);
    if (const std::unique_ptr<Sprite> wall = Sprite::Read("ui/wall")) {
      Painter painter;
      painter.Begin(window, canvas);
      wall->Draw(painter, {.origin = {0, canvas.y}}, canvas, {});
      painter.End();
    }
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, unsigned(target));
  }
  const glm::ivec4 whole(0, 0, window);
  painted_->CopyTo(unsigned(target), whole, whole);
}
