// Figures, their clips, cameras and effects, nearly all in a world without a window.
#include "engine/render/Figure.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/animation/ClipPlayer.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Effect.h"
#include "engine/render/Gpu.h"
#include "engine/render/Ground.h"
#include "engine/render/Marks.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "tests/support/ExpectError.h"

namespace {

// The world is shared by the whole program, so it is emptied before and after each test; a toy
// left standing would otherwise turn up in the next test's Visual::All().
class Toys : public testing::Test {
 protected:
  void SetUp() override { World::Reset(); }
  void TearDown() override { World::Reset(); }
  static void Frames(int count) {
    while (count-- > 0) World::Step();
  }
  // The model is set only after Add, so Add itself must get by without one. The object bears the
  // model's name.
  static Figure* Stand(const std::string& model) {
    auto* figure = World::New(model)->Add<Figure>();
    figure->model = model;
    return figure;
  }
};

// A point is asked for in world space and must follow the object's turn: half a turn about the
// upright axis takes the muzzle from z = +a to z = -a. A name that the model lacks gives the
// object's own position, exactly.
TEST_F(Toys, RulesFindTheMuzzleWhereTheTurnedHeroHoldsIt) {
  Figure* hero = Stand("gunner");
  hero->object->SetPosition({10, 0, 5});
  const vec3 ahead = hero->PointAt("muzzle") - hero->object->Position();
  EXPECT_GT(ahead.z, 1);
  hero->object->SetEuler({0, 180, 0});
  const vec3 behind = hero->PointAt("muzzle") - hero->object->Position();
  EXPECT_NEAR(behind.z, -ahead.z, 1e-3f);
  EXPECT_EQ(hero->PointAt("no such point"), hero->object->Position());
}

// Visual::All() keeps the order of creation when one leaves. Of marks 1 2 3 4, hiding 1 must leave
// 2 3 4; filling the gap with the last one would give 4 2 3, and marks that overlap would change
// places.
TEST_F(Toys, MarksLieOverEachOtherAsBeforeWhenOneGoes) {
  std::vector<Visual*> marks;
  for (int i = 0; i < 4; i++) marks.push_back(World::New("mark")->Add<Decal>());
  marks.front()->object->Show(false);
  marks.erase(marks.begin());
  EXPECT_EQ(Visual::All(), marks);
}

// The cape hangs below the hero as a child with a Dress. Redress puts it on, while hiding it takes
// it off with no second call, so Toy() must notice the change by itself.
TEST_F(Toys, ACostumePieceIsWornWhileItIsShown) {
  Figure* hero = Stand("gunner");
  const size_t bare = hero->Toy().parts.size();
  SceneObject* cape = World::New("cape", hero->object);
  cape->Add<Dress>()->wear = "gear1101";
  hero->Redress();
  EXPECT_GT(hero->Toy().parts.size(), bare);
  cape->Show(false);
  EXPECT_EQ(hero->Toy().parts.size(), bare);
}

TEST_F(Toys, AClipRunsOnWhenAskedForAgainAndRestartsOnceEnded) {
  Figure* zombie = Stand("zombie");
  auto* player = zombie->object->Add<ClipPlayer>();
  player->Play("Attack");
  const float length = player->Length();
  ASSERT_GT(length, 0);
  Frames(10);
  const float before = player->Progress();
  player->Play("Attack");
  EXPECT_EQ(player->Progress(), before);
  // The division is cut to a whole number, so one extra frame makes up for the lost fraction and
  // the other is spare. The ten frames already run come on top.
  Frames(int(length / Time::kFrame) + 2);
  EXPECT_TRUE(player->IsAtEnd());
  EXPECT_EQ(player->Frame(), player->FrameCount());
  // The same call that changed nothing halfway through starts from 0 here, because the clip had
  // ended.
  player->Play("Attack");
  EXPECT_EQ(player->Progress(), 0);

  player->Enable(false);  // frozen
  Frames(5);
  EXPECT_EQ(player->Progress(), 0);

  // An unknown clip counts as ended at once and is reported once, so whoever waits for its end
  // does not wait forever.
  player->Play("Dance");
  EXPECT_TRUE(player->IsAtEnd());
  ExpectError("Dance", 1);
}

TEST_F(Toys, EveryNameThatZombiesAreAskedForHasAClip) {
  auto* player = Stand("zombie")->object->Add<ClipPlayer>();
  for (const char* name :
       {"Idle", "Walk", "Run", "Attack", "Drop", "Enter", "Gnawing", "Die1", "Die2", "Die3"}) {
    // IsAtEnd would not reveal a missing clip, since an unknown one is at its end as well; a
    // length above 0 does.
    player->Play(name);
    EXPECT_GT(player->Length(), 0) << name;
  }
}

// Brightness comes from three layers: the material both figures share, a figure's own material,
// and a value set on the figure, which beats both. Each change is read on the other figure too, to
// show how far it reaches.
TEST_F(Toys, AnOwnMaterialChangesNobodyElse) {
  Figure *one = Stand("zombie"), *other = Stand("zombie");
  one->look = other->look = Load<Material>("figure/hero");
  ASSERT_TRUE(one->look);
  one->SharedMaterial().SetFloat("_Brightness", 2);
  EXPECT_EQ(LookOf(*other).brightness, 2);
  one->OwnMaterial().SetFloat("_Brightness", 3);
  EXPECT_EQ(LookOf(*one).brightness, 3);
  EXPECT_EQ(LookOf(*other).brightness, 2);
  other->SetValue("_Brightness", vec4(4));  // for this one alone, over any material
  EXPECT_EQ(LookOf(*other).brightness, 4);
  // Dropping the own material brings back the shared one with its 2, not the 3 that was set on the
  // copy.
  one->SetMaterial(nullptr);
  EXPECT_EQ(LookOf(*one).brightness, 2);
  // The loaded material itself was changed, so it is set back to 1 lest the 2 outlive this test.
  one->SharedMaterial().SetFloat("_Brightness", 1);
}

TEST_F(Toys, TheCameraTellsWhatIsBehindIt) {
  SceneObject* eye = World::New("eye");
  eye->SetTag("MainCamera");
  eye->Add<Camera>();
  eye->SetPosition({0, 40, -27});
  eye->LookAt(vec3(0));
  ASSERT_TRUE(Camera::Main());
  const vec3 middle = Camera::Main()->WorldToViewport(vec3(0));
  EXPECT_NEAR(middle.x, .5f, 1e-4f);
  EXPECT_NEAR(middle.y, .5f, 1e-4f);
  // The third number is the depth along the view: from (0, 40, -27) to the origin it is the root
  // of 1600 + 729, about 48.26.
  EXPECT_NEAR(middle.z, 48.26f, .01f);
  EXPECT_GT(Camera::Main()->WorldToViewport({3, 0, 0}).x, .5f);
  // The line of sight runs along (0, -40, 27), so this point has a depth of (1600 - 27 * 93) /
  // 48.26, about -19: behind the eye.
  EXPECT_LT(Camera::Main()->WorldToViewport({0, 0, -120}).z, 0);

  const vec3 stone(4, 0, 7);  // what a finger points at
  const ViewPoint::Ray ray = Camera::Main()->ScreenRay(Camera::Main()->WorldToScreen(stone));
  // Follows the ray down to y = 0. The direction's y is negative here, so the quotient is too, and
  // the minus makes it a step forwards: a height of 40 with a slope of -.8 gives 50 along the ray.
  const vec3 ground = ray.from - ray.direction * (ray.from.y / ray.direction.y);
  EXPECT_LT(glm::distance(ground, stone), .01f);
}

// Both screens are 720 wide and differ only in height, so the point's x in the viewport may not
// change. If the height were kept instead, the taller screen would see less to the sides.
TEST_F(Toys, ACameraThatKeepsItsWidthSeesAsFarAsideOnATallScreen) {
  Camera* camera = World::New("eye")->Add<Camera>();
  camera->keepsWidth = true;
  const vec3 stone(5, 0, 40);
  ui::SetScreenSize({720, 1560});
  const float onTall = camera->WorldToViewport(stone).x;
  ui::SetScreenSize({720, 1280});
  EXPECT_NEAR(onTall, camera->WorldToViewport(stone).x, 1e-4f);
}

TEST_F(Toys, TheRigKeepsItsDistanceToTheCaptain) {
  SceneObject *eye = World::New("eye"), *captain = World::New("captain");
  eye->SetEuler({56, 0, 0});
  eye->Add<Camera>();
  auto* rig = eye->Add<CameraRig>();
  rig->Watch(captain);
  Frames(2);
  EXPECT_NEAR(glm::distance(eye->Position(), captain->Position()), rig->distance, .1f);
  captain->SetPosition({0, 0, 6});
  // After a single frame the eye must still be more than 3 from its goal, which has just moved by
  // 6: the rig glides after the captain and does not leap.
  Frames(1);
  EXPECT_GT(glm::distance(eye->Position(), captain->Position() - eye->Forward() * rig->distance),
            3);
  Frames(55);
  EXPECT_LT(glm::distance(eye->Position(), captain->Position() - eye->Forward() * rig->distance),
            .1f);
  // With nobody to watch, the rig may not write the position at all, hence the exact comparison
  // after three frames.
  rig->Watch(nullptr);  // rules fly it
  eye->SetPosition({1, 2, 3});
  Frames(3);
  EXPECT_EQ(eye->Position(), vec3(1, 2, 3));
}

TEST_F(Toys, TheRigShowsTheFieldAndNotWhatLiesBehindItsFences) {
  auto* ground = World::New("ground")->Add<Ground>();
  ground->solid = true;
  ground->field = {80, 60};
  SceneObject *eye = World::New("eye"), *captain = World::New("captain");
  auto* camera = eye->Add<Camera>();
  auto* rig = eye->Add<CameraRig>();
  rig->Watch(captain);
  for (const float turn : {0.f, 90.f, 180.f, 270.f}) {
    eye->SetEuler({56, turn, 0});
    const vec3 ahead = glm::normalize(eye->Forward() * vec3(1, 0, 1));
    // The field reaches 40 to each side along x and 30 along z. Turned by 90 or 270 the eye looks
    // along x, so these places lie 1 inside the fence.
    const float toFence = turn == 90 || turn == 270 ? 39 : 29;
    const auto heightAt = [&](float way) {
      captain->SetPosition(ahead * way);
      // Jump puts the eye at its goal at once; without it the height would be measured while the
      // rig still glides.
      rig->Jump();
      return camera->WorldToViewport(captain->Position()).y;
    };
    EXPECT_NEAR(heightAt(0), .5f, .01f) << turn;
    EXPECT_NEAR(heightAt(-toFence), .31f, .03f) << turn;  // above the stick
    // Near a fence the rig holds back, so the captain leaves the middle of the picture: below .5
    // at the near fence and above it at the far one.
    EXPECT_NEAR(heightAt(toFence), .65f, .03f) << turn;
    // A shake takes the target beyond a fence beside it for a moment.
    captain->SetPosition(eye->Right() * (turn == 90 || turn == 270 ? 33.f : 43.f));
    rig->Jump();
    // The captain stands 3 beyond the side fence, 43 against 40 or 33 against 30. The eye may stay
    // back by about that much, but it may not swing far away.
    EXPECT_LT(glm::distance(eye->Position(), captain->Position() - eye->Forward() * rig->distance),
              4)
        << turn;
  }
}

TEST_F(Toys, OnlyWhatIsThereIsDrawn) {  // a destroyed or hidden toy must not be asked for its looks
  Figure *shown = Stand("gunner"), *hidden = Stand("cook"), *destroyed = Stand("medic"),
         *off = Stand("ninja");
  hidden->object->Show(false);
  off->Enable(false);
  World::Destroy(destroyed->object);
  Frames(1);
  EXPECT_EQ(Visual::All(), std::vector<Visual*>{shown});
  // The list holds plain pointers, so a reset that destroys the figures must empty it as well.
  World::Reset();
  EXPECT_TRUE(Visual::All().empty());
}

TEST_F(Toys, LightningStandsStillInAPause) {
  auto* bolt = World::New("bolt")->Add<Line>();
  bolt->points = {vec3(0), vec3(0, 0, 5)};
  bolt->zigzag = 1;
  // Each call builds a new view, and the centres are compared exactly. The bend must therefore
  // hang on game time, which stands still at scale 0, and not on a fresh random number for each
  // drawing.
  const auto bend = [bolt] {
    View view;
    bolt->Show(view, Frustum());
    return view.quads[0].centre;
  };
  const vec3 before = bend();
  Time::SetScale(0);
  Frames(10);
  EXPECT_EQ(bend(), before);
}

TEST_F(Toys, ALightBeforeAHeroHidesTheStreetButNotHim) {
  // The context is declared before the renderer and so is destroyed after it; what the renderer
  // holds on the card needs the context until then.
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  Figure* hero = Stand("gunner");
  hero->inFront = true;
  Frames(1);
  Renderer renderer;
  const auto draw = [&](bool lit) {
    View view;
    view.camera = {.eye = {0, 1.4f, 8}, .target = {0, 1.4f, 0}};
    view.background = {0, 0, 0, 1};
    hero->Show(view, Frustum());
    // The light stands at z = 4, halfway between the eye at 8 and the hero at 0, so plain depth
    // would put it over him. With inFront set, the middle pixel must stay the same while the one
    // beside him brightens.
    if (lit) view.quads.push_back({{0, 1.4f, 4}, {4, 0, 0}, {0, 4, 0}, Quad::Kind::Soft, 1});
    const gpu::Canvas canvas(64, 64);
    renderer.Draw(view, Renderer::Whole(canvas));
    return canvas.Read();
  };
  const Pixels plain = draw(false), lit = draw(true);
  EXPECT_EQ(lit.At(32, 32)[0], plain.At(32, 32)[0]);
  EXPECT_GT(lit.At(8, 32)[0], plain.At(8, 32)[0] + 100);
}

TEST_F(Toys, AWarningOnTheGroundIsSeenThroughABubble) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  Figure* bubble = Stand("bubble");
  bubble->look = Load<Material>("figure/bubble");
  Frames(1);
  Renderer renderer;
  const auto draw = [&](vec4 warning) {
    View view;
    view.camera = {.eye = {0, 8, 4}, .target = {0, 0, 0}};
    bubble->Show(view, Frustum());
    view.quads.push_back({{0, -2, 0}, {9, 0, 0}, {0, 0, 9}, Quad::Kind::Soft, 1, warning});
    const gpu::Canvas canvas(64, 64);
    renderer.Draw(view, Renderer::Whole(canvas));
    return canvas.Read();
  };
  // The second picture has a black warning instead of none, so the two differ in colour alone and
  // the gain in red can only come through the bubble.
  const Pixels red = draw({1, 0, 0, 1}), none = draw({0, 0, 0, 1});
  EXPECT_GT(red.At(32, 32)[0], none.At(32, 32)[0] + 60);
}

TEST_F(Toys, AShadowCoversTheLinesOfARoad) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  Figure* line = Stand("zebra");
  auto* shadow = World::New("shadow")->Add<Decal>();
  shadow->radius = 9;
  shadow->value = 1;
  shadow->color = {0, 0, 0, 1};
  Frames(1);
  View view;
  view.camera = {.eye = {0, 24, 16}, .target = {0, 0, 0}, .height = 4};
  line->Show(view, Frustum());
  shadow->Show(view, Frustum());
  const gpu::Canvas canvas(64, 64);
  Renderer().Draw(view, Renderer::Whole(canvas));
  const Pixels drawn = canvas.Read();
  // The whole middle column is checked, because a road line drawn over the shadow would show red
  // in some row.
  for (int y = 0; y < 64; y++) EXPECT_EQ(drawn.At(32, y)[0], 0) << y;
}

TEST_F(Toys, AnEffectHasALengthWithoutAWindow) {
  auto* once = World::New("hit")->Add<Particles>();
  once->effect = "hit";
  once->Play();
  auto* loop = World::New("fire")->Add<Particles>();
  loop->effect = "fire";
  loop->Play();
  EXPECT_TRUE(once->IsPlaying());
  // Nothing here opens a graphics context, so an effect's end must follow from its recipe and the
  // world's steps, not from being drawn.
  Frames(110);
  EXPECT_FALSE(once->IsPlaying());
  EXPECT_TRUE(loop->IsPlaying());
  loop->Stop();
  EXPECT_FALSE(loop->IsPlaying());
}

TEST_F(Toys, WhatAnEffectShowsOnceASecondIsThereFromItsBeginning) {
  auto* sprint = World::New("sprint")->Add<Particles>();
  sprint->effect = "speed_up";
  sprint->Play();
  // Two frames are far less than a second, so the first pair of wings must come at the start and
  // not after the first interval. Exactly one pair may be there.
  Frames(2);
  View view;
  sprint->Show(view, Frustum());
  EXPECT_EQ(std::ranges::count(view.figures, "wings",
                               [](const ShownFigure& toy) { return toy.model->name; }),
            1);
}

// At three times the speed a slow machine draws every eighth step.
TEST_F(Toys, WhatFliesLeavesAsMuchBehindHoweverSeldomItIsDrawn) {
  constexpr float kStep = .4f;
  for (const int every : {1, 8}) {
    SCOPED_TRACE(every);
    SceneObject* rocket = World::New("rocket");
    auto* trail = rocket->Add<Trail>();
    auto* smoke = rocket->Add<Particles>();
    smoke->effect = "rocket_trail";
    smoke->Play();
    float streak = 0, emptiest = 0;
    // Step 32 is a multiple of both 1 and 8, so both passes end with a drawing at the same point
    // of the flight. Each drawing overwrites streak and emptiest, and only this last one is
    // judged.
    for (int step = 0; step <= 32; step++) {
      Frames(1);
      if (step % every == 0) {
        View view;
        trail->Show(view, Frustum());
        streak = 0;
        for (const Quad& quad : view.quads) streak += 2 * glm::length(quad.up);
        smoke->Show(view, Frustum());
        // The rocket itself is the first entry, so a gap between it and the newest puff counts
        // too.
        std::vector<float> puffs{rocket->Position().x};
        const float allAreThere =  // further back some have vanished, at random
            puffs[0] - Effect::Find(smoke->effect)->emitters[0].life.x / Time::kFrame * kStep;
        for (const ShownFigure& puff : view.figures) puffs.push_back((*puff.bones)[3].x);
        std::ranges::sort(puffs);
        emptiest = 0;
        // Only the part of a gap in front of allAreThere counts: with puffs at 3 and 8 and the
        // limit at 6 it is 2, not 5. Pairs wholly behind the limit give nothing above 0.
        for (size_t i = 1; i < puffs.size(); i++)
          emptiest = std::max(emptiest, puffs[i] - std::max(puffs[i - 1], allAreThere));
      }
      rocket->Move({kStep, 0, 0});
    }
    EXPECT_NEAR(streak, trail->seconds / Time::kFrame * kStep, 2 * kStep);
    EXPECT_LT(emptiest, 4 * kStep);
  }
}

TEST_F(Toys, ManyBurstsAtOnePlaceShowAsOne) {
  const auto burst = [](vec3 at) {
    auto* boom = World::New("boom")->Add<Particles>();
    boom->effect = "boom";
    boom->object->SetPosition(at);
    boom->Play();
    return boom;
  };
  const auto shown = [](Particles* boom) {
    View view;
    boom->Show(view, Frustum());
    return !view.figures.empty();
  };
  Particles *first = burst({0, 0, 0}), *beside = burst({.5f, 0, 0}), *far = burst({5, 0, 0});
  Frames(3);
  EXPECT_TRUE(shown(first));
  // A burst half a unit from one just begun is not shown, while one 5 units away is.
  EXPECT_FALSE(shown(beside));
  EXPECT_TRUE(shown(far));
  EXPECT_TRUE(beside->IsPlaying());  // rules that wait for its end do not notice
  first->Play();                     // no copy of itself
  Frames(3);
  EXPECT_TRUE(shown(first));
  Frames(10);
  // By now 13 frames have passed since the first burst was played again, and it no longer hides a
  // neighbour.
  Particles* later = burst({.5f, 0, 0});
  Frames(3);
  EXPECT_TRUE(shown(later));
}

TEST(Effects, EveryRecipeIsSound) {
  // The recorder stands before the first recipe is asked for, so that a complaint made while
  // reading one is counted below.
  LogRecorder log;
  for (const std::string& name : Effect::Names())
    EXPECT_FALSE(Effect::Find(name)->emitters.empty()) << name;
  EXPECT_GT(Effect::Names().size(), 30u);
  EXPECT_EQ(log.Count(""), 0);
}

}  // namespace
