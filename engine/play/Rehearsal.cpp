#include "engine/play/Rehearsal.h"

#include <malloc.h>

#include <atomic>
#include <functional>
#include <vector>

#include "engine/platform/Workers.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Painter.h"

namespace {

std::atomic<int> left = 0;

struct Stage {                // lives in the context beside the game
  gpu::Canvas canvas{9, 16};  // shaped like the screen
  Painter painter;
  struct : FloorPaint {
    gpu::Texture whole{16, 16, gpu::Texture::Format::Rgba, std::vector<uint8_t>(1024).data()};
    std::vector<Pixels> Paint(const std::vector<glm::vec4>& parts, int size) const override {
      return std::vector<Pixels>(parts.size(), Pixels(size, size));
    }
    const gpu::Texture& Whole() const override { return whole; }
  } floor;
  Model model;
  std::vector<glm::mat4> bones{glm::mat4(1)};
  StillThings still;
  View view;

  Stage() {
    model.name = "rehearsal";
    model.skeleton.bones.push_back({"root"});
    model.skeleton.Finish();
    model.parts.push_back({Shape::Box});
    still.version = 1;
    view.background = {0, 0, 0, 1};
    view.figures.push_back({&model, bones.data()});
  }
  void Draw() {
    canvas.Bind();
    // often enough for the driver's other way of reading corners, see Painter::Rehearse
    for (int i = 0; i < 8; i++) gpu::Own<Renderer>().Draw(view, Renderer::Whole(canvas));
    const gpu::Canvas smaller(5, 9);
    smaller.CopyTo(canvas.Framebuffer(), {0, 0, 5, 9}, {0, 0, 9, 16});
    gpu::Own<Renderer>().Forget();  // pictures are taken with it, and know no model of this number
  }
};

// In the order in which a newcomer meets them.
std::vector<std::function<void(Stage&)>> Steps() {
  std::vector<std::function<void(Stage&)>> steps;
  const auto paint = [&](int shader) {
    steps.emplace_back([shader](Stage& stage) {
      stage.canvas.Bind();
      stage.painter.Rehearse(shader);
    });
  };
  for (int shader = 0; shader < 8; shader++) paint(shader);
  steps.emplace_back([](Stage& stage) { stage.Draw(); });
  steps.emplace_back([](Stage& stage) {
    for (const auto kind : {Quad::Kind::Soft, Quad::Kind::Bar})
      stage.view.quads.push_back({{}, {1, 0, 0}, {0, 0, 1}, kind});
    stage.view.labels = stage.view.quads;
    stage.Draw();
  });
  steps.emplace_back([](Stage& stage) {
    stage.view.ground.floor = &stage.floor;
    stage.view.ground.still = &stage.still;
    stage.Draw();
  });
  steps.emplace_back([](Stage& stage) {
    stage.view.figures[0].look.saturation = .5f;
    stage.Draw();
  });
  steps.emplace_back([](Stage& stage) {
    stage.view.figures[0].look.alpha = .5f;
    stage.Draw();
  });
  steps.emplace_back([](Stage& stage) {
    stage.view.figures[0].look = {};
    stage.view.detail = Detail::Close;
    stage.Draw();
  });
  for (int shader = 8; shader < Painter::kShaders; shader++) paint(shader);
  return steps;
}

// One after the other, so that the first portraits need not wait for all.
void Go(Stage* stage) {
  static const std::vector<std::function<void(Stage&)>> steps = Steps();
  gpu::DrawBeside([&] {
    if (!stage) stage = new Stage;
    steps[steps.size() - size_t(left)](*stage);
    if (left == 1) delete stage, gpu::ForgetCompiler();
  });
  if (--left > 0)
    workers::Begin([stage] { Go(stage); });
  else
    malloc_trim(0);  // compilers need much
}

}  // namespace

void BeginRehearsal() {
  if (!gpu::OpenBeside()) return;
  left = int(Steps().size());
  workers::Begin([] { Go(nullptr); });
}

bool IsRehearsed() { return left == 0; }
