#include "engine/play/Backdrop.h"

#include <epoxy/gl.h>

#include "engine/render/Gpu.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Sprite.h"

namespace {
constexpr float kHeight = 1280;  // units: the wall is as large as behind the menu
constexpr int kBuffers = 3;      // that a window may show in turn
}  // namespace

Backdrop::~Backdrop() = default;

void Backdrop::Draw(glm::ivec2 window, glm::ivec4 picture, bool stays) {
  if (window != window_) painted_.reset();
  if (window != window_ || picture != picture_) drawn_ = 0;
  window_ = window, picture_ = picture;
  if (stays && drawn_ == kBuffers) return painted_.reset();
  if (drawn_ < kBuffers) drawn_++;

  GLint target;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &target);
  if (!painted_) Paint();
  const glm::ivec4 whole(0, 0, window);
  painted_->CopyTo(unsigned(target), whole, whole);
}

void Backdrop::Paint() {
  painted_ = std::make_unique<gpu::Canvas>(window_.x, window_.y, 0, false);
  painted_->Clear({0, 0, 0, 1});
  const vec2 canvas(kHeight * window_.x / window_.y, kHeight);
  if (const std::unique_ptr<Sprite> wall = Sprite::Read("ui/wall")) {
    Painter painter;
    painter.Begin(window_, canvas);
    wall->Draw(painter, {.origin = {0, canvas.y}}, canvas, {});
    painter.End();
  }
}
