#include <gtest/gtest.h>

#include "engine/object/World.h"
#include "engine/render/Gpu.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rect.h"

namespace {

struct WatchedRow : Graphic {
  bool drawn = false;
  void Draw(Painter&, const Place&, vec2, const Context&) override { drawn = true; }
};
REGISTER(WatchedRow, Graphic)

TEST(Lists, RowsFarFromTheirWindowAreNotDrawn) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  SceneObject* canvas = World::New("Canvas");
  canvas->Add<Canvas>();
  SceneObject* window = World::New("Window", canvas);
  RectOf(*window).SetSize({100, 300});
  window->Add<Mask>();
  SceneObject* list = World::New("List", window);
  RectOf(*list).SetSize({100, 2100});
  list->Add<VerticalLayout>();
  std::vector<WatchedRow*> rows;
  for (int i = 0; i < 21; i++) {
    SceneObject* row = World::New("Row", list);
    RectOf(*row).SetSize({100, 100});
    rows.push_back(row->Add<WatchedRow>());
  }
  ui::Draw({72, 128});
  for (int i : {8, 9, 10, 11, 12})
    EXPECT_TRUE(rows[i]->drawn) << i;  // in view, and their neighbours
  for (int i : {0, 5, 15, 20}) EXPECT_FALSE(rows[i]->drawn) << i;
  World::Reset();
}

}  // namespace
