#include "engine/ui/Photograph.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include "engine/platform/Files.h"
#include "engine/render/Gpu.h"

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
