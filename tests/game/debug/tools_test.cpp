// The sheet content/Gallery/Tools.xml, where every component of game/debug is at work.
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/play/Driver.h"
#include "engine/render/Camera.h"
#include "engine/render/Figure.h"
#include "engine/ui/Rect.h"
#include "game/debug/Movers.h"
#include "game/debug/SceneTools.h"
#include "game/debug/Shapes.h"
#include "tests/support/TestMachine.h"

namespace {

class DebugTools : public TestMachine {
 protected:
  void SetUp() override {
    trial::StartForBattles();
    drive::Load("../Gallery/Tools");
  }
  void TearDown() override { trial::Quit(); }

  static void ExpectAt(vec3 place, vec3 expected) {
    EXPECT_LT(glm::distance(place, expected), 1e-3f)
        << place.x << " " << place.y << " " << place.z << " is not at " << expected.x << " "
        << expected.y << " " << expected.z;
  }
  static float HighestOf(const SceneObject& object, int frames) {
    float highest = 0;
    for (; frames > 0; frames--) {
      drive::Frames(1);
      highest = std::max(highest, object.Position().y);
    }
    return highest;
  }
};

// The fighter stands at -5 17.5 and looks towards us; his blow reaches 6 far and 2 wide.
TEST_F(DebugTools, ShowHowFarABlowReaches) {
  const std::vector<vec3>& fan = DrawSectorSolid::go->Get<TriangleFan>()->points;
  ASSERT_EQ(fan.size(), 99u);
  ExpectAt(fan[0], {-5, 0, 17.5f});
  ExpectAt(fan[1], {-2.8787f, 0, 15.3787f});  // 45 degrees to his left
  ExpectAt(fan[51], {-5, 0, 14.5f});          // straight ahead

  const SceneObject* fighter = drive::At("Fighter");
  const std::vector<vec3>& outline = fighter->Get<Line>()->points;
  const vec3 corners[] = {
      {-4, 0, 17.5f}, {-4, 0, 11.5f}, {-6, 0, 11.5f}, {-6, 0, 17.5f}, {-4, 0, 17.5f}};
  ASSERT_EQ(outline.size(), std::size(corners));
  for (size_t i = 0; i < outline.size(); i++) ExpectAt(outline[i], corners[i]);

  SceneObject* enemy = World::New("Enemy");
  enemy->Add<SphereCollider>();
  const struct {
    float z;
    const char* sum;
  } places[] = {{14.5f, "sum = 360.0"}, {19.5f, "sum = 106.3"}};  // in the middle; behind him
  for (const auto& place : places) {
    enemy->SetPosition({-5, 0, place.z});
    const LogRecorder log;
    fighter->Get<DrawSectorSolid>()->RectCheckEnemy(fighter->Position());
    EXPECT_EQ(log.Count(place.sum), 1) << place.z;
  }
  EXPECT_NEAR(DrawSectorSolid::AngleGet(kRight, kUp), 90, 1e-3);
  EXPECT_NEAR(DrawSectorSolid::AngleGet(kUp, kRight), 270, 1e-3);
}

TEST_F(DebugTools, HopAwayAndHomeAgainWhereverAClickPutsThat) {
  SceneObject *pigeon = drive::At("Hopper"), *home = drive::At("Home");
  EXPECT_NEAR(HighestOf(*pigeon, 25), 2.5f, 1e-3f);  // half as high as the curve's control point
  EXPECT_NEAR(pigeon->Position().y, 0, 1e-3f);

  const vec3 ground{1, 0, 9};
  const auto click = [&] {  // and wander over the button and back
    ui::Press(Camera::Main()->WorldToScreen(ground));
    ui::MoveTo(drive::At("Street")->Get<Rect>()->Middle());
    ui::MoveTo(Camera::Main()->WorldToScreen({3, 0, 12}));
    ui::Release();
  };
  SceneObject* floor = drive::At("Floor");
  floor->SetTag("Untagged");
  click();
  ExpectAt(home->Position(), {2, 0, 13.6f});
  floor->SetTag("ClickTable");
  click();
  ExpectAt(home->Position(), ground);

  ASSERT_TRUE(drive::Until([&] { return pigeon->Get<Basier>()->IsStartMove; }, 1));
  const float raised = 2 * HighestOf(*pigeon, 42);  // by a whole number from 3 to 7
  EXPECT_NEAR(raised, std::round(raised), 1e-3f);
  EXPECT_GT(raised, 2.9f);
  EXPECT_LT(raised, 7.1f);
  EXPECT_FALSE(pigeon->Get<Basier>()->IsStartMove);
  EXPECT_LT(glm::distance(pigeon->Position(), ground), 0.6f);  // a fortieth of the way is left
}

TEST_F(DebugTools, HoldHandsAndGunsAtTheirTargets) {
  const SceneObject* shooter = drive::At("Shooter");
  const Figure& figure = *shooter->Get<Figure>();
  const struct {
    const char *hand, *target, *gun;
  } sides[] = {{"hand", "Grip1", "Gun1"}, {"hand.L", "Grip-1", "Gun-1"}};
  for (const auto& side : sides) {
    SceneObject *target = shooter->Child(side.target), *gun = shooter->Child(side.gun);
    for (const vec3 way : {vec3(0), vec3(.1f, .3f, .2f)}) {
      target->Move(way);
      target->Turn(kUp, 30);
      drive::Frames(1);
      ExpectAt(figure.PointAt(side.hand), target->Position());
      ExpectAt(vec3(figure.PointPlace(side.hand)[2]), target->Forward());
      EXPECT_LT(Angle(gun->Forward(), target->Position() - gun->Position()), .1f);
    }
  }
}

TEST_F(DebugTools, NumberTheMarkersOfAnEscapeInTheirColours) {
  const struct {
    const char *parent, *color;
  } cases[] = {{"ZombieKenShi", "red"},
               {"ZombieTiaoLou", "blue"},
               {"ZombieYouZou", "yellow"},
               {"PickPoints", "green"},
               {"RoleLandPoints", "white"}};
  for (const auto& c : cases) {
    const vec3 marker = drive::At(c.parent)->Child(1)->Position();
    const std::vector<WorldText*> labels = World::All<WorldText>();
    const auto label = std::ranges::find_if(
        labels, [&](const WorldText* one) { return Same(one->object->Position(), marker); });
    ASSERT_NE(label, labels.end()) << c.parent;
    EXPECT_EQ((*label)->text, "序列：2");
    EXPECT_EQ((*label)->color, ColorFrom(c.color)) << c.parent;
  }
}

TEST_F(DebugTools, CopyScrollCircleAndFollow) {
  const SceneObject* copy = drive::At("Chest(Clone)");
  ASSERT_NE(copy, nullptr);
  ExpectAt(copy->Position(), {1.5f, .1f, -6.8f});
  ExpectAt(copy->Forward(), kForward);

  const Line* beam = drive::At("Beam")->Get<Line>();
  const float before = beam->Value("_MainTex", 0.f);
  drive::Frames(50);
  EXPECT_NEAR(beam->Value("_MainTex", 0.f) - before, 4, 1e-3f);  // 0.08 a frame

  View view;
  World::First<test>()->Show(view, Frustum());
  EXPECT_EQ(view.quads.size(), 63u);  // a tenth of a radian long
  for (const Quad& quad : view.quads)
    EXPECT_NEAR(glm::distance(quad.centre + quad.up, vec3(-5.4f, 0, -6.8f)), 1.6f, 1e-3f);

  // His master turns by 0.8 degrees a frame: three units behind him that makes 0.0419 units.
  const SceneObject *dog = drive::At("Dog"), *master = drive::At("Master");
  EXPECT_NEAR(glm::distance(dog->Position(), master->Position()), 3, 1e-3f);
  EXPECT_NEAR(dog->Get<Animator>()->GetFloat("Speed"), .0419f * 55, .01f);
}

TEST_F(DebugTools, LoadAnotherScene) {
  ASSERT_TRUE(drive::Tap("Street"));
  EXPECT_TRUE(drive::Until([] { return World::SceneName() == trial::kQuietStreet; }, 1));
}

}  // namespace
