#include "engine/render/Gpu.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <memory>
#include <set>
#include <thread>
#include <vector>

#include "engine/render/Stretch.h"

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

// A copy is exact, or stretched, and what is drawn later is still hidden by what was there before.
TEST(Gpu, ACopyChangesTheColoursAlone) {
  static const gpu::Context* context = gpu::Context::Offscreen().release();
  ASSERT_TRUE(context);
  const gpu::Program flat(
      "uniform float depth; void main() {"
      " gl_Position = vec4(gl_VertexID % 2 * 2 - 1, gl_VertexID / 2 * 2 - 1, depth, 1); }",
      "out vec4 color; void main() { color = vec4(0, 1, 0, 1); }");
  const auto drawAt = [&](float depth) {
    glEnable(GL_DEPTH_TEST);
    flat.Use();
    flat.Set(flat.Find("depth"), depth);
    gpu::DrawQuad();
  };
  for (const int size : {8, 16}) {
    gpu::Canvas from(8, 8), to(size, size);
    from.Clear({0, 0, 1, 1});
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 4, 8, 4);
    glClearColor(1, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
    to.Clear({0, 0, 0, 1});
    drawAt(-.5f);
    from.CopyTo(to.Framebuffer(), {0, 0, 8, 8}, {0, 0, size, size});
    drawAt(.5f);
    const Pixels picture = to.Read();
    const auto color = [&](int y) { return std::vector(picture.At(1, y), picture.At(1, y) + 4); };
    EXPECT_EQ(color(1), (std::vector<uint8_t>{255, 0, 0, 255})) << size;
    EXPECT_EQ(color(size - 2), (std::vector<uint8_t>{0, 0, 255, 255})) << size;
  }
}

// Without a card the processor does what OpenGL does with a picture of another size.
TEST(Gpu, StretchingItselfLooksTheSame) {
  static const gpu::Context* context = gpu::Context::Offscreen().release();
  ASSERT_TRUE(context);
  Pixels noise(54, 96);
  for (size_t i = 0; i < noise.rgba.size(); i++)
    noise.rgba[i] = i % 4 == 3 ? 255 : static_cast<uint8_t>(i * i / 7 + i % 97);
  const gpu::Texture texture(noise);
  gpu::Canvas picture(54, 96);
  picture.Clear({0, 0, 0, 1});
  const gpu::Program shown(
      "out vec2 T; void main() { T = vec2(gl_VertexID % 2, gl_VertexID / 2);"
      " gl_Position = vec4(T * 2. - 1., 0, 1); }",
      "in vec2 T; out vec4 color; uniform sampler2D t; void main() { color = texture(t, T); }");
  glDisable(GL_DEPTH_TEST);
  texture.Bind();
  shown.Use();
  gpu::DrawQuad();

  Stretch stretch;
  std::vector<uint32_t> read;
  for (const glm::ivec2 size : {glm::ivec2(54, 96), {122, 216}, {76, 135}, {30, 60}, {1, 1}}) {
    const gpu::Canvas wanted(size.x, size.y);
    picture.CopyTo(wanted.Framebuffer(), {0, 0, 54, 96}, {0, 0, size});
    const Pixels byCard = wanted.Read();
    const int pitch = size.x + 3;
    std::vector<uint32_t> window(static_cast<size_t>(pitch) * size.y, 7);
    picture.ReadRaw(read);
    stretch.Draw(read, {54, 96}, {window.data(), size, pitch});
    int most = 0;
    for (int y = 0; y < size.y; y++) {
      for (int x = 0; x < size.x; x++)
        for (int c = 0; c < 3; c++) {
          const int drawn = window[static_cast<size_t>(y) * pitch + x] >> (16 - 8 * c) & 255;
          most = std::max(most, std::abs(drawn - byCard.At(x, y)[c]));
        }
      EXPECT_EQ(window[static_cast<size_t>(y) * pitch + size.x], 7) << "beside the picture";
    }
    EXPECT_LE(most, 4) << size.x;
  }
}

// One context uses hundreds of textures, four at once, and changes some of them meanwhile. It draws
// the same again and again: what differs is a fault.
using Pictures = std::set<std::vector<uint8_t>>;
static Pictures DrawManyTextures(std::chrono::seconds time) {
  using std::chrono::steady_clock;
  const gpu::Program shown(
      "void main() { gl_Position = vec4(gl_VertexID % 2 * 2 - 1, gl_VertexID / 2 * 2 - 1, 0, 1); }",
      "uniform sampler2D t0, t1, t2, t3; out vec4 color; void main() {"
      " vec2 p = gl_FragCoord.xy; color = texture(t0, p) + texture(t1, p) + texture(t2, p)"
      " + texture(t3, p); }");
  shown.Use();
  for (int unit = 0; unit < 4; unit++)
    shown.Set(shown.Find(("t" + std::to_string(unit)).c_str()), unit);
  const gpu::Canvas canvas(128, 128);
  Pixels pixels(32, 32);
  std::vector<std::unique_ptr<gpu::Texture>> textures;
  for (int i = 0; i < 200; i++) {
    std::ranges::fill(pixels.rgba, static_cast<uint8_t>(i % 60));
    textures.push_back(std::make_unique<gpu::Texture>(pixels));
  }
  Pictures pictures;
  const auto end = steady_clock::now() + time;
  do {
    canvas.Bind();
    for (size_t i = 0; i + 4 <= textures.size(); i++) {
      for (int unit = 0; unit < 4; unit++) textures[i + unit]->Bind(unit);
      gpu::DrawQuad();
      if (i % 4 == 0) textures.back()->Update(0, 0, 8, 8, pixels.rgba.data());
    }
    pictures.insert(canvas.Read().rgba);
  } while (steady_clock::now() < end);
  return pictures;
}

// Portraits are drawn while the game goes on. A driver that looks at the other context's textures
// while they change ends the program.
TEST(Gpu, TwoThreadsDrawAtOnce) {
  using std::chrono::seconds;
  static const gpu::Context* context = gpu::Context::Offscreen().release();
  ASSERT_TRUE(context);
  ASSERT_TRUE(gpu::OpenBeside());
  mallopt(M_MMAP_THRESHOLD, 1 << 15);  // what the driver gives back is gone at once
  const Pictures alone = DrawManyTextures(seconds(0));
  Pictures here, beside;
  {
    const std::jthread other(
        [&] { gpu::DrawBeside([&] { beside = DrawManyTextures(seconds(1)); }); });
    here = DrawManyTextures(seconds(1));
  }
  EXPECT_TRUE(here == alone);
  EXPECT_TRUE(beside == alone);
}

TEST(Pixels, HalvingKeepsTheColourOfTheCoveredPart) {
  Pixels p(2, 2);
  const uint8_t red[4] = {200, 0, 0, 255};
  std::copy(red, red + 4, p.At(1, 0));  // the clear rest is black and must not darken it
  const Pixels half = p.Halved();
  EXPECT_EQ(half.At(0, 0)[0], 200);
  EXPECT_EQ(half.At(0, 0)[3], 64);
}
