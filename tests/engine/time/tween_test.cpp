/*
 * Tests tweens by stepping the world and reading the object they move. Single tweens and sequences
 * run by themselves once made; a handle or their target can stop them early, and calls hung on
 * them add to a counter that shows whether they ran. A second object often stands by to show what
 * a change does not touch, or how far a sequence reaches.
 */
#include "engine/time/Tween.h"

#include <gtest/gtest.h>

#include "engine/object/World.h"
#include "tests/support/ExpectError.h"

namespace {

struct Tweens : testing::Test {
  SceneObject* object = World::New("o");
  int ends = 0;
  void Frames(int n) {
    while (n-- > 0) World::Step();
  }
  void TearDown() override { World::Reset(); }
};

// From -5 to 3 is a way of 8 degrees through 0. Were the start read as 355, the turn would go 352
// degrees the other way and tip the object over, which the angle check in each frame would catch.
TEST_F(Tweens, ASwingThroughNoughtTakesTheShortWay) {
  const TweenHandle swing =
      Sequence().Append(TurnZTo(object, -5, 0.1f)).Append(TurnZTo(object, 3, 0.1f));
  while (swing.IsRunning()) {
    World::Step();
    EXPECT_LT(Angle(object->Up(), kUp), 5.1f);
  }
  EXPECT_NEAR(object->LocalEuler().z, 3, 0.001f);
}

// The newer tween takes only x; the older one still brings y to 10 and makes its call at its own
// end.
TEST_F(Tweens, TheNewerOneTakesItsAxisOverButBothEnd) {
  MoveTo(object, {10, 10, 0}, 0.4f).Then(object, [&] { ends++; });
  Frames(5);
  MoveXTo(object, -3, 0.1f).Then(object, [&] { ends++; });
  Frames(30);
  EXPECT_EQ(object->LocalPosition(), vec3(-3, 10, 0));
  EXPECT_EQ(ends, 2);
}

TEST_F(Tweens, AStepReadsItsStartWhenItBeginsAndASequenceKeepsItsTimes) {
  std::vector<int> frames;
  const int first = Time::frame;
  Sequence()
      .Append(MoveXTo(object, 5, 0.2f))
      .Wait(0.1f)
      .Call(object, [&] { frames.push_back(Time::frame - first); })
      .Append(MoveBy(object, {1, 0, 0}, 0.2f))
      .Join(ScaleTo(object, 2, 0.1f))
      .Then(object, [&] { ends++; });
  Frames(18);
  EXPECT_EQ(frames, std::vector<int>{17});
  Frames(12);
  EXPECT_EQ(object->LocalPosition().x, 6);
  EXPECT_EQ(object->Scale().x, 2);
  EXPECT_EQ(ends, 1);
}

TEST_F(Tweens, ASequenceEndsAsAWholeWithAllItsCalls) {
  SceneObject* other = World::New("other");
  const auto begin = [&] {
    return Sequence()
        .Append(MoveXTo(object, 5, 0.2f))
        .Join(MoveXTo(other, 5, 0.2f))
        .Call(object, [&] { ends++; })
        .Then(object, [&] { ends++; });
  };
  // Only one part of the sequence moves `object`, yet stopping by that target must halt `other`
  // too, just as the handle does.
  for (const bool byHandle : {true, false}) {
    TweenHandle slide = begin();
    Frames(3);
    byHandle ? slide.Stop() : StopTweens(object);
    EXPECT_FALSE(slide.IsRunning());
    const float there = other->LocalPosition().x;
    Frames(20);
    EXPECT_EQ(other->LocalPosition().x, there);
  }
  EXPECT_EQ(ends, 0);
  // Complete, unlike stopping, puts everything at its end and makes both calls.
  begin().Complete();
  EXPECT_EQ(other->LocalPosition().x, 5);
  EXPECT_EQ(ends, 2);
}

TEST_F(Tweens, LoopsBeginAnewAndPingPongGoesBack) {
  SceneObject* other = World::New("other");
  MoveXTo(object, 11, 0.2f).Ease(Linear).Loop();
  MoveXTo(other, 11, 0.2f).Ease(Linear).PingPong();
  // The 0.2 s are 11 frames, so x moves 1 a frame. After 14 frames the loop is 3 into its second
  // round, while the other is 3 on its way back from 11, at 8.
  Frames(14);
  EXPECT_NEAR(object->LocalPosition().x, 3, 1.1f);
  EXPECT_NEAR(other->LocalPosition().x, 8, 1.1f);
}

TEST_F(Tweens, TheyStandStillInAPauseUnlessUnscaledAndEndSilentlyWithTheirTarget) {
  SceneObject* other = World::New("other");
  MoveXTo(object, 5, 0.1f).Then(object, [&] { ends++; });
  MoveXTo(other, 5, 0.1f).Unscaled();
  Time::SetScale(0);
  Frames(10);
  EXPECT_EQ(object->LocalPosition().x, 0);
  EXPECT_EQ(other->LocalPosition().x, 5);
  Time::SetScale(1);
  World::Destroy(object);
  Frames(10);
  EXPECT_EQ(ends, 0);
}

TEST_F(Tweens, CallsEndWithTheirOwnerThoughTheTargetLivesOn) {
  SceneObject* card = World::New("card");
  MoveXTo(object, 5, 0.1f).Then(card, [&] { ends++; });
  Sequence().Append(MoveYTo(object, 5, 0.1f)).Call(card, [&] { ends++; }).Wait(0.1f);
  Frames(2);
  // The tweens belong to `object` and go on to 5, but calls owned by the card may not run, since
  // they could reach into what is destroyed.
  World::Destroy(card);
  Frames(20);
  EXPECT_EQ(object->LocalPosition(), vec3(5, 5, 0));
  EXPECT_EQ(ends, 0);
}

// A throwing call is reported and skipped: the move after it still runs, and so does the second
// Then after the failing first.
TEST_F(Tweens, ACallThatFailsEndsAlone) {
  const auto fail = [] { throw std::runtime_error("a bug"); };
  Sequence()
      .Call(object, fail)
      .Append(MoveXTo(object, 5, 0.1f))
      .Then(object, fail)
      .Then(object, [&] { ends++; });
  Frames(10);
  EXPECT_EQ(object->LocalPosition().x, 5);
  EXPECT_EQ(ends, 1);
  ExpectError("o: a tween's call failed: a bug", 2);
}

TEST_F(Tweens, PunchesAndShakesLeaveItInItsPlaceHoweverManyOverlap) {
  object->SetLocalPosition({3, 4, 0});
  object->SetScale(2);
  // A punch lasts longer than the five frames of a round, so several overlap. Each must swing
  // about the resting place and not about where it found the object, or the errors would add up.
  for (int i = 0; i < 10; i++) {
    Punch(object, {0, 15, 0}, 0.5f);
    Frames(3);
    Shake(object, 0.3f, 20);
    PunchScale(object, 0.4f, 0.3f, 3);
    Frames(2);
    EXPECT_NE(object->Scale().x, 2);
  }
  Frames(40);
  EXPECT_EQ(object->LocalPosition(), vec3(3, 4, 0));
  EXPECT_EQ(object->Scale(), vec3(2));
}

TEST_F(Tweens, APunchGoesBackToWhereItsTargetWasPutSinceTheLastOne) {
  // The wait keeps the sequence alive long after its punch is over, and it may neither pull the
  // object back nor pass on the old resting place.
  Sequence().Append(Punch(object, {0, 15, 0}, 0.1f)).Wait(5);
  Frames(20);
  object->SetLocalPosition({7, 7, 0});
  Punch(object, {0, 15, 0}, 0.1f);
  Frames(20);
  EXPECT_EQ(object->LocalPosition(), vec3(7, 7, 0));
}

TEST_F(Tweens, EasesBeginAtNoughtAndEndAtOne) {
  for (int ease = Linear; ease <= OutBounce; ease++) {
    EXPECT_NEAR(Eased(EaseKind(ease), 0), 0, 0.001f) << ease;
    EXPECT_NEAR(Eased(EaseKind(ease), 1), 1, 0.001f) << ease;
  }
  // OutBack has to shoot past its goal on the way, so eased values may not be clamped to 1.
  EXPECT_GT(Eased(OutBack, 0.6f), 1);
  Punch(object, {0, 15, 0}, 0.5f);
  Frames(4);
  EXPECT_NE(object->LocalPosition().y, 0);
  Frames(40);
  EXPECT_EQ(object->LocalPosition().y, 0);
}

}  // namespace
