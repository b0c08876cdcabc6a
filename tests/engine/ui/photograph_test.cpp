#include "engine/ui/Photograph.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>
#include <malloc.h>

#include <algorithm>

#include "engine/platform/Files.h"
#include "engine/platform/Workers.h"
#include "engine/render/Gpu.h"
#include "engine/ui/Sprite.h"

static void DrawRed() {  // over all that is bound
  gpu::Program(
      "void main() { gl_Position = vec4(gl_VertexID % 2 * 2 - 1, gl_VertexID / 2 * 2 - 1,"
      " 0, 1); }",
      "out vec4 color; void main() { color = vec4(1, 0, 0, 1); }")
      .Use();
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  gpu::DrawQuad();
}

// Portraits are taken when somebody first draws them, in the middle of a screen.
TEST(Photograph, LeavesTheCanvasThatIsDrawnOn) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  const std::string subject = "coin";
  std::error_code none;
  for (const auto& known : std::filesystem::directory_iterator(CacheFolder() / "pictures", none))
    if (known.path().filename().native().starts_with(subject + "-"))
      std::filesystem::remove(known.path(), none);

  const gpu::Canvas canvas(8, 8);
  canvas.Clear({0, 0, 1, 1});
  canvas.Bind();
  EXPECT_FALSE(TakePhotograph(subject, "thing")->rgba.empty());
  DrawRed();
  EXPECT_EQ(canvas.Read().At(4, 4)[0], 255);
}

// Between two scenes the second context is closed; the next portrait opens it again.
TEST(Photograph, IsTakenBesideTheGameAfterThatWasClosed) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  ASSERT_TRUE(gpu::OpenBeside());
  for (int i = 0; i < 2; i++) {
    int red = 0;
    gpu::DrawBeside([&] {
      const gpu::Canvas canvas(8, 8);
      canvas.Clear({0, 0, 1, 1});
      canvas.Bind();
      DrawRed();
      red = canvas.Read().At(4, 4)[0];
    });
    EXPECT_EQ(red, 255);
    gpu::CloseBeside();
  }
}

// An evening shows hundreds of pictures. Those of other screens leave the memory, but never a hole:
// until they are read again, a blurred draft stands there.
TEST(Sprite, PicturesOfOtherScreensMakeRoom) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  UseThrowAwayFolder();
  const std::string file = PrivateFolder() / "picture.png";
  Pixels pixels(700, 700);  // 2.6 MB on the card
  std::ranges::fill(pixels.rgba, 255);
  ASSERT_TRUE(pixels.Save(file));
  const gpu::Canvas canvas(64, 64);
  Painter painter;
  const auto show = [&](Sprite& sprite) {
    sprite.file = file;
    canvas.Clear({0, 0, 0, 1});
    canvas.Bind();
    painter.Begin({64, 64}, {64, 64});
    sprite.Draw(painter, {.origin = {0, 64}}, {64, 64}, {});
    painter.End();
    return canvas.Read().At(32, 32)[0];
  };
  const auto megabytes = [] {
    const auto memory = mallinfo2();
    return static_cast<double>(memory.uordblks + memory.hblkhd) / 1e6;
  };
  std::vector<Sprite> screen(61);
  show(screen[0]);  // takes what all of them need
  const double before = megabytes();
  for (Sprite& sprite : screen) EXPECT_EQ(show(sprite), 255);
  EXPECT_GT(megabytes(), before + 140) << "all of them are on the screen";
  EXPECT_LT(megabytes(), before + 175) << "none of them twice";
  for (int frame = 0; frame < 2; frame++) {
    EXPECT_GT(megabytes(), before + 140) << "what is on the screen stays";
    Sprite::MakeRoom(), Sprite::MakeRoom();
  }
  EXPECT_LT(megabytes(), before + 115);
  workers::patience = 0;
  EXPECT_FALSE(std::ranges::all_of(screen, &Sprite::IsReady));
  for (Sprite& sprite : screen) EXPECT_EQ(show(sprite), 255);

  // One that comes back in the middle of a drawing, behind another picture.
  Sprite black;
  black.file = PrivateFolder() / "black.png";
  Pixels dark(8, 8);
  for (size_t i = 3; i < dark.rgba.size(); i += 4) dark.rgba[i] = 255;
  ASSERT_TRUE(dark.Save(black.file));
  const auto draft = std::ranges::find_if_not(screen, &Sprite::IsReady);
  workers::patience.reset();
  ASSERT_TRUE(black.IsReady());
  workers::patience = 0;
  canvas.Clear({0, 0, 0, 1});
  canvas.Bind();
  painter.Begin({64, 64}, {64, 64});
  black.Draw(painter, {.origin = {0, 64}}, {64, 64}, {});
  draft->Draw(painter, {.origin = {0, 64}}, {32, 64}, {});
  workers::patience.reset();
  draft->Draw(painter, {.origin = {32, 64}}, {32, 64}, {});
  painter.End();
  for (const int x : {16, 48}) EXPECT_EQ(canvas.Read().At(x, 32)[0], 255) << x;
}
