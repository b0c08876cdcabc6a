#include <gtest/gtest.h>

#include "engine/object/World.h"
#include "engine/render/Ground.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "game/battle/scenery/GlobalConfig.h"
#include "game/battle/scenery/InteractionGrass.h"
#include "game/foundation/effects/FXLine.h"
#include "game/foundation/effects/SmallEffects.h"
#include "game/foundation/ui/ButtonLight.h"

namespace {

struct SmallEffects : testing::Test {
  void TearDown() override {
    Time::SetScale(1);
    World::Reset();
  }
  static void Pass(float seconds) {
    for (float t = 0; t < seconds - 0.001f; t += Time::kFrame) World::Step();
  }
};

}  // namespace

TEST_F(SmallEffects, AButtonShowsThatItIsHeldAlsoInAPause) {
  ui::SetScreenSize({720, 1280});
  SceneObject* canvas = World::New("canvas");
  canvas->Add<Canvas>();
  SceneObject* object = World::New("button", canvas);
  Rect* rect = object->Add<Rect>();
  auto* image = object->Add<Image>();
  auto* button = object->Add<Button>();
  auto* light = object->Add<ButtonLight>();
  light->SetScale(1.2f, 1);
  Time::SetScale(0);
  const struct {
    ButtonDown style;
    float scale;
    bool lit;
  } cases[] = {{ButtonDown::ScaleAndLiget, 1.2f, true},
               {ButtonDown::Scale, 1.2f, false},
               {ButtonDown::Light, 1, true},
               {ButtonDown::None, 1, false}};
  for (const auto& c : cases) {
    light->_buttonDown = c.style;
    ui::Press(rect->Middle());
    Pass(0.2f);
    EXPECT_EQ(object->Scale().x, c.scale);
    EXPECT_EQ(!image->HasDefaultMaterial() && image->OwnMaterial().Float("_highlight") == 1, c.lit);
    button->interactable = false;  // a late change must not leave it glowing
    ui::Release();
    Pass(0.2f);
    EXPECT_EQ(object->Scale().x, 1);
    EXPECT_TRUE(image->HasDefaultMaterial());
    ui::Press(rect->Middle());
    Pass(0.2f);
    EXPECT_EQ(object->Scale().x, 1) << "it is off";
    ui::Release();
    button->interactable = true;
  }
}

TEST_F(SmallEffects, AFireBallsRestHidesFiveSecondsAfterItWasLastShown) {
  SceneObject* rest = World::New("rest");
  rest->Add<FireBoomDelete>();
  Pass(2);
  rest->Show(false);
  rest->Show(true);
  Pass(4.9f);
  EXPECT_TRUE(rest->IsOn());
  Pass(0.2f);
  EXPECT_FALSE(rest->IsOn());
}

TEST_F(SmallEffects, TallScreensLeaveMoreRoomBelowTheMap) {
  EXPECT_EQ(FitMapContent::PaddingFor({1080, 1920}), vec4(0, 128, 0, 128));
  EXPECT_EQ(FitMapContent::PaddingFor({1080, 2340}), vec4(0, 128, 0, 230));
}

TEST_F(SmallEffects, ABeamFollowsItsTargetAndEndsWithIt) {
  SceneObject *boss = World::New("boss"), *hero = World::New("hero");
  auto* line = boss->Add<Line>();
  boss->Add<FXLine>()->targetObj = hero;
  hero->SetPosition({3, 0, 4});
  Pass(0.1f);
  EXPECT_EQ(line->points, (std::vector<vec3>{{0, 0, 0}, {3, 0, 4}}));
  EXPECT_NEAR(line->Value("_MainTex", 0.f), -3 * Time::now, 1e-4);
  World::Destroy(hero);
  Pass(0.1f);
  EXPECT_TRUE(line->points.empty());
}

TEST_F(SmallEffects, GrassBendsForTheLivingAndNoMoreThanAHundred) {
  auto* grass = World::New("grass")->Add<InteractionGrass>();
  std::vector<SceneObject*> heroes;
  for (int i = 0; i < 120; ++i) {
    heroes.push_back(World::New("hero"));
    heroes.back()->SetPosition({float(i), 0, 0});
    grass->AddNewObjectTransform(heroes.back());
  }
  Pass(0.02f);
  EXPECT_EQ(Ground::treading.count, 100u);
  World::Destroy(heroes[0]);
  for (int i = 2; i < 120; ++i) grass->RemoveObjectTransform(heroes[i]);
  Pass(0.02f);
  ASSERT_EQ(Ground::treading.count, 1u);
  EXPECT_EQ(Ground::treading.places[0], vec3(1, 0, 0));
  World::New("config")->Add<GlobalConfig>()->bGrassInteraction = false;
  Pass(0.02f);
  EXPECT_EQ(Ground::treading.count, 0u);
}
