#include "engine/render/Gpu.h"

#include <gtest/gtest.h>

// The picture comes back the right way up, through several samples a pixel too.
TEST(Gpu, ACanvasIsReadFromTheTop) {
  // Kept to the end: a driver that is unloaded leaves a few bytes, which the sanitizer would
  // report.
  static const gpu::Context* context = gpu::Context::Offscreen().release();
  ASSERT_TRUE(context);
  const gpu::Program upperHalf(
      "void main() { vec2 p = vec2(gl_VertexID % 2, gl_VertexID / 2);"
      " gl_Position = vec4(p.x * 2. - 1., p.y, 0, 1); }",
      "out vec4 color; void main() { color = vec4(1, 0, 0, 1); }");
  for (int samples : {0, 4}) {
    gpu::Canvas canvas(8, 8, samples);
    canvas.Clear({0, 0, 1, 1});
    upperHalf.Use();
    gpu::DrawQuad();
    const Pixels picture = canvas.Read();
    EXPECT_EQ(picture.At(4, 1)[0], 255) << samples;
    EXPECT_EQ(picture.At(4, 6)[2], 255) << samples;
  }
}

TEST(Pixels, HalvingKeepsTheColourOfTheCoveredPart) {
  Pixels p(2, 2);
  const uint8_t red[4] = {200, 0, 0, 255};
  std::copy(red, red + 4, p.At(1, 0));  // the clear rest is black and must not darken it
  const Pixels half = p.Halved();
  EXPECT_EQ(half.At(0, 0)[0], 200);
  EXPECT_EQ(half.At(0, 0)[3], 64);
}
