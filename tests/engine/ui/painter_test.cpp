#include "engine/ui/Painter.h"

#include <gtest/gtest.h>

#include "engine/render/Gpu.h"
#include "engine/render/Pixels.h"

namespace {
auto Drawn(Painter& painter, const gpu::Canvas& canvas, const std::string& text, float size,
           float width) {
  canvas.Clear({0, 0, 0, 1});
  canvas.Bind();
  const vec2 all(canvas.Width(), canvas.Height());
  painter.Begin(all, all);
  TextLook look;
  look.size = size, look.fit = false;
  const TextInk ink{.outline = 2, .line = {1, 0, 0, 1}};
  painter.Text({.right = {width, 0}, .origin = {4, all.y - 4}}, LayOut(text, look, all), ink);
  painter.End();
  return canvas.Read().rgba;
}
}  // namespace

// All letters lie on one sheet, which begins anew when it is full: after some ten minutes of play.
TEST(Painter, LettersStayCleanHoweverManyWereDrawn) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  const gpu::Canvas canvas(400, 60, 0, false);
  Painter painter;
  const auto draw = [&] { return Drawn(painter, canvas, "-.,Dig: once_", 30, 0.97f); };
  const auto first = draw();
  for (float size = 20; size < 120; size += 0.5f) {
    Drawn(painter, canvas, "WM@#%&QGRSabcdefghijklmnopqrstuvwxyz0123456789", size, 1);
    if (int(size * 2) % 20) continue;
    const auto again = draw();
    int worst = 0;
    for (size_t i = 0; i < first.size(); i++)
      worst = std::max(worst, std::abs(again[i] - first[i]));
    EXPECT_LE(worst, 2) << "after letters of size " << size;
  }
}
