#include "engine/ui/Presence.h"

#include <gtest/gtest.h>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/render/Gpu.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Sprite.h"

namespace {

struct SeenPart : Graphic {
  float seen = 0;
  void Draw(Painter&, const Place&, vec2, const Context& context) override { seen = context.alpha; }
};
REGISTER(SeenPart, Graphic)

struct Presences : testing::Test {
  const std::unique_ptr<gpu::Context> context = gpu::Context::Offscreen();
  SceneObject *canvas = World::New("Canvas"), *panel = World::New("Panel", canvas);
  SeenPart* part = World::New("Part", panel)->Add<SeenPart>();
  Presences() {
    canvas->Add<Canvas>();
    RectOf(*panel), RectOf(*part->object);
    Look(0);
  }
  ~Presences() override { World::Reset(); }
  float Look(float seconds = .02f) {
    Time::unscaledNow += seconds;
    part->seen = 0;
    ui::Draw({72, 128});
    return part->seen;
  }
  static bool IsPartial(float seen) { return seen > 0 && seen < 1; }
};

TEST_F(Presences, WhatIsShownOrHiddenComesAndGoesSoftly) {
  EXPECT_EQ(Look(), 1) << "it came with all the rest";
  part->object->Add<Image>();
  panel->Add<Image>()->color.a = 0;  // takes touches, as a list does
  for (SceneObject* changed : {part->object, panel}) {
    const bool isPlate = changed == part->object;
    changed->Show(false);
    EXPECT_GT(Look(), 0);
    EXPECT_EQ(Look(.05f), isPlate ? 1 : 0)
        << "a plate stays until something else may cover it, a page is not read through the next";
    EXPECT_EQ(IsPartial(Look(.04f)), isPlate);
    EXPECT_EQ(Look(.1f), 0);
    changed->Show(true);
    EXPECT_TRUE(IsPartial(Look()));
    EXPECT_EQ(Look(.1f), 1);
    Look(.1f);
  }
}

TEST_F(Presences, WhatWasPutBackAsItWasHiddenIsNotSeenThere) {
  const std::function<void()> cases[] = {
      [&] { part->object->SetScale(1.5f); },
      [&] {
        part->object->SetLocalPosition({200, 0, 0});
      },
      [&] { part->color.a = 1; },
      [&] { panel->Show(false), Look(1), panel->Show(true); },
  };
  for (const auto& change : cases) {
    part->color.a = .5f;
    part->object->Show(true);
    Look(1), Look(1);
    part->object->Show(false);
    change();
    EXPECT_EQ(Look(), 0);
  }
}

TEST_F(Presences, APlateChangesItsColourSoftlyAPictureAtOnce) {
  const Sprite *open = Load<Sprite>("ui/row/open"), *done = Load<Sprite>("ui/row/done"),
               *coin = Load<Sprite>("ui/coins");
  Presence& presence = RectOf(*part->object).presence;
  float covers = 0;
  const auto former = [&](const Sprite* now) { return Look(), presence.Former(now, covers); };
  EXPECT_EQ(former(open), nullptr);
  EXPECT_EQ(former(done), open);
  EXPECT_TRUE(IsPartial(covers));
  Look(.2f);
  EXPECT_EQ(former(done), nullptr);
  EXPECT_EQ(former(coin), nullptr);
  EXPECT_EQ(former(open), nullptr);
  part->object->Show(false), Look(.2f), Look(.2f), part->object->Show(true);
  EXPECT_EQ(former(done), nullptr) << "changed while nobody saw it";
}

}  // namespace
