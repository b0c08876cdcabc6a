/*
 * Checks how a body is drawn from the way it moves: its lean, its turning and the direction of its
 * legs. A test moves or turns the body, then Next steps the world and has Carry work out the
 * matrix to draw, whose columns are read as axes and place. The momentum keeps its state from
 * frame to frame, so several tests call Next once at the start to let it see the body at rest.
 */
#include "engine/animation/Momentum.h"

#include <gtest/gtest.h>

#include "engine/object/World.h"

namespace {

struct Weight : testing::Test {
  SceneObject* body = World::New("body");
  Momentum momentum;
  void TearDown() override { World::Reset(); }
  // The comma makes the step happen first, so Carry is asked after time has passed.
  mat4 Next() { return World::Step(), momentum.Carry(*body); }
};

}  // namespace

TEST_F(Weight, ABodyThatIsFlippedTurnsRoundAndRests) {
  Next();
  body->SetRotation(AngleAxis(180, kUp));
  float turned = 0;
  for (int frame = 0; frame < 20; frame++) {
    // Column 2 is the drawn forward axis, so the angle grows from 0 to 180. A frame may add less
    // than 60 degrees and take back no more than a tenth.
    const float now = Angle(kForward, vec3(Next()[2]));
    EXPECT_LT(now - turned, 60) << "in frame " << frame;
    EXPECT_GE(now, turned - .1f);
    turned = now;
  }
  EXPECT_NEAR(turned, 180, 1);
}

TEST_F(Weight, ABodyLeansIntoItsStartAndAgainstItsStop) {
  const auto lean = [](const mat4& drawn) { return drawn[1].z; };  // of its top, forward
  Next();
  float most = 0, least = 0;
  for (int frame = 0; frame < 60; frame++) {
    if (frame < 30) body->Move({0, 0, .15f});
    // The first 30 frames move the body and feed the greatest lean, the other 30 let it stand and
    // feed the least.
    const mat4 drawn = Next();
    (frame < 30 ? most : least) =
        frame < 30 ? std::max(most, lean(drawn)) : std::min(least, lean(drawn));
    // Only the lean lags behind; the drawn place is the body's own.
    EXPECT_NEAR(drawn[3].z, body->Position().z, .001f);
  }
  EXPECT_GT(most, .1f);
  EXPECT_LT(least, -.1f);
  for (int frame = 0; frame < 30; frame++) Next();
  EXPECT_NEAR(lean(Next()), 0, .01f);
}

TEST_F(Weight, WhoIsHitAllTheTimeReelsButStaysOnHisFeet) {
  Next();
  float most = 0, last = 0;
  int reels = 0;
  for (int frame = 0; frame < 60; frame++) {
    momentum.Push({0, 0, -1});
    const float lean = -Next()[1].z;
    // Counts climbs through .05: from .03 to .06 is one reel, from .06 to .08 none. Two or more
    // show that he rises again although he is pushed in each frame. It needs the old value of
    // last, which the next line replaces.
    reels += last < .05f && lean >= .05f;
    most = std::max(most, last = lean);
  }
  EXPECT_GE(reels, 2);
  EXPECT_LT(most, .25f);
}

TEST_F(Weight, WhoHadShrunkToNothingHasItAgain) {
  // At size 0 the axes have no length, and a NaN won by dividing by it would stay in the momentum
  // and fail the check at the end.
  for (const float size : {1, 0, 1}) body->SetScale(size), Next(), Next();
  body->Move({0, 0, .15f});
  Next();
  body->Move({0, 0, .15f});
  EXPECT_GT(Next()[1].z, .01f);
}

// He aims ahead all the time.
TEST_F(Weight, LegsRunWhereTheBodyGoes) {
  const struct {
    vec3 way;
    float legs;  // degrees to the right
    bool backwards;
  } runs[] = {{{0, 0, .15f}, 0, false},
              {{.15f, 0, 0}, 90, false},
              {{-.1f, 0, .1f}, -45, false},
              {{0, 0, -.15f}, 0, true},
              {{0, 0, 0}, 0, true}};
  // The order of the runs counts, as they share one momentum: the last one stands still and keeps
  // the backwards of the one before.
  for (const auto& run : runs) {
    for (int frame = 0; frame < 40; frame++) body->Move(run.way), Next();
    EXPECT_NEAR(momentum.Legs(), run.legs, 3);
    EXPECT_EQ(momentum.Backwards(), run.backwards);
  }
}

TEST_F(Weight, WhoTurnsOnTheSpotStepsRoundInsteadOfSpinning) {
  Next();
  // After 20 degrees the legs stay where they were, so they point 20 to the other side. After 180
  // the feet lift and the legs end up below the body again.
  for (const auto& [turn, steps] : {std::pair(20.f, false), std::pair(180.f, true)}) {
    body->Turn(kUp, turn);
    float most = 0;
    for (int frame = 0; frame < 80; frame++)
      Next(), most = std::max(most, std::abs(momentum.Lifts()));
    EXPECT_EQ(most > .8f, steps) << turn;
    EXPECT_EQ(momentum.Lifts(), 0) << turn;
    EXPECT_NEAR(momentum.Legs(), steps ? 0 : -turn, 11) << turn;
  }
}

TEST_F(Weight, WhoIsPutElsewhereStandsThereAtOnce) {
  Next();
  // A jump of 40 in a single frame has to count as a new place, not as speed, or the body would
  // lean and lag.
  body->SetPosition({40, 0, 0});
  body->SetRotation(AngleAxis(90, kUp));
  const mat4 drawn = Next();
  for (int column = 0; column < 4; column++)
    EXPECT_LT(glm::distance(drawn[column], body->Matrix()[column]), .001f);
}
