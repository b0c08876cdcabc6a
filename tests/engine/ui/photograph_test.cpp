#include "engine/ui/Photograph.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>
#include <malloc.h>

#include <thread>

#include "engine/platform/Files.h"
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
    gpu::CloseBeside([] {});
  }
}

// An evening shows hundreds of pictures. Those that are no longer on the screen leave the memory.
TEST(Sprite, PicturesOfOtherScreensMakeRoom) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  UseThrowAwayFolder();
  const std::string file = PrivateFolder() / "picture.png";
  const Pixels pixels(700, 700);  // 2.6 MB on the card
  ASSERT_TRUE(pixels.Save(file));
  const gpu::Canvas canvas(64, 64);
  Painter painter;
  const auto show = [&](Sprite& sprite) {
    sprite.file = file;
    canvas.Bind();
    painter.Begin({64, 64}, {64, 64});
    sprite.Draw(painter, {}, {64, 64}, {});
    painter.End();
    glFinish();
  };
  const auto megabytes = [] {
    const auto memory = mallinfo2();
    return static_cast<double>(memory.uordblks + memory.hblkhd) / 1e6;
  };
  std::vector<Sprite> screen(61);
  show(screen[0]);  // takes what all of them need
  const double before = megabytes();
  for (int i = 0; i < 61; i++) {
    show(screen[i]);
    for (int k = 0; k < i; k++) screen[k].IsReady();  // it is still there
  }
  EXPECT_GT(megabytes(), before + 140);
  std::this_thread::sleep_for(std::chrono::milliseconds(1100));
  Sprite next;
  show(next);
  EXPECT_LT(megabytes(), before + 115);
}
