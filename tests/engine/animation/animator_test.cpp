/*
 * Checks how an animator plays clips on a door: which events it sends, what it writes to the
 * child, and how triggers, hiding, switching off and the time scale act on it. The fixture hangs a
 * child and a component that notes each event on the door, then loads a graph from the fixture
 * content. Tests play states or set triggers, let time pass by Advance or by whole world steps,
 * and compare the notes, the state or the child's transform.
 */
#include "engine/animation/Animator.h"

#include <gtest/gtest.h>

#include "engine/content/Blueprint.h"
#include "engine/object/World.h"
#include "tests/support/Project.h"

namespace {

struct Diary : Component {
  std::vector<std::string> notes;
  std::string stopAt;
  OPERATIONS(Note)
  void Note(std::string what) {
    // Noted before the clip may be played away, so the event that stops it is in the list too.
    notes.push_back(what);
    // Calls back into the animator while it is still handing out events.
    if (what == stopAt) Get<Animator>()->Play("None", 3);
  }
};
REGISTER(Diary, Component)

struct Animators : testing::Test {
  // Read while the fixture is constructed, before SetUp switches the folder, so TearDown can put
  // it back.
  const std::string real = ContentFolder();
  SceneObject* door = World::New("door");
  SceneObject* wing = World::New("Wing", door);
  Diary* diary = door->Add<Diary>();
  Animator* animator = door->Add<Animator>();
  void SetUp() override {
    // Has to come before the load, or the graph would be looked for in the real content.
    UseContentFolder(FixtureContent());
    animator->SetGraph(Load<AnimatorGraph>("Animator/door"));
  }
  void TearDown() override {
    World::Reset();
    UseContentFolder(real);
  }
  void Frames(int n) {
    while (n-- > 0) World::Step();
  }
};

TEST_F(Animators, CompletingAClipReachesItsLastEventFromAnyMoment) {
  // Advance may have sent none, one or more of the three events; Complete must add just the rest,
  // with none twice.
  for (float played = 0; played < 0.19f; played += 0.0013f) {
    diary->notes.clear();
    animator->Play("Open", 3);
    animator->Advance(played);
    animator->Complete(3);
    ASSERT_EQ(diary->notes, (std::vector<std::string>{"start", "half", "end"})) << played;
  }
}

TEST_F(Animators, EachEventFiresOncePerPassInOrderAlsoOverALongFrame) {
  animator->Play("Open", 3);
  World::Step(0.1f);
  World::Step(0.1f);
  World::Step(0.1f);
  EXPECT_EQ(diary->notes, (std::vector<std::string>{"start", "half", "end"}));
  diary->notes.clear();
  animator->Play("Turn", 3);
  animator->Advance(0.36f);  // three rounds and a half
  EXPECT_EQ(diary->notes.size(), 4u);
  diary->notes.clear();
  for (int frame = 0; frame < 100000; frame++)
    animator->Advance(0.02f);  // ends of rounds that no fraction meets exactly
  // 100000 steps of 0.02 s are 2000 s, so this expects one note every 0.1 s.
  EXPECT_NEAR(static_cast<double>(diary->notes.size()), 20000, 30);
  diary->notes.clear();
  diary->stopAt = "half";
  animator->Play("Open", 3);
  animator->Complete(3);
  // Playing away drops the rest.
  EXPECT_EQ(diary->notes, (std::vector<std::string>{"start", "half"}));
}

TEST_F(Animators, ALoopKeepsItsRoundsApartForMinutes) {
  animator->Play("Turn", 3);
  // 6600 frames for 1200 notes make 5.5 frames a note, so rounds also end between two frames.
  Frames(55 * 120);
  EXPECT_NEAR(diary->notes.size(), 1200, 2);
}

TEST_F(Animators, TheEndIsWrittenOnceAndNoneGivesBackWhatWasFound) {
  wing->SetLocalPosition({-4, 2, 0});
  animator->Play("Open", 3);
  Frames(20);
  EXPECT_EQ(wing->LocalPosition(), vec3(10, 0, 0));
  EXPECT_FALSE(wing->IsOn());
  // Moved by hand after the end of the clip; an animator that wrote its end every frame would pull
  // it back to 10, 0, 0.
  wing->SetLocalPosition({1, 1, 1});
  Frames(1);
  EXPECT_EQ(wing->LocalPosition(), vec3(1, 1, 1));
  animator->Play("None", 3);
  EXPECT_EQ(wing->LocalPosition(), vec3(-4, 2, 0));
  EXPECT_TRUE(wing->IsOn());
}

TEST_F(Animators, TriggersWaitForTheirWayAndHidingStartsAnew) {
  animator->SetTrigger("Shut");
  Frames(1);
  EXPECT_EQ(animator->State(), "Shut");
  Frames(7);
  EXPECT_EQ(animator->State(), "Idle");
  animator->Play("Open", 3);
  door->Show(false);
  animator->Play("Turn", 3);
  Frames(5);
  EXPECT_TRUE(diary->notes.empty());
  door->Show(true);
  EXPECT_EQ(animator->State(3), "Turn");  // played while hidden
  // With time standing still the progress stays at 0 until the animator is told to ignore the
  // scale. It then passes 1, as a loop counts its rounds on.
  Time::SetScale(0);
  Frames(10);
  EXPECT_EQ(animator->Progress(3), 0);
  animator->unscaled = true;
  Frames(10);
  EXPECT_GT(animator->Progress(3), 1);
}

TEST_F(Animators, SwitchedOffOnesGoOnLaterUnlessTheyWereHiddenMeanwhile) {
  for (const bool hides : {false, true}) {
    animator->SetTrigger("Shut");
    Frames(1);
    animator->Enable(false);
    if (hides) door->Show(false), door->Show(true);
    animator->Enable(true);
    EXPECT_EQ(animator->State(), hides ? "Idle" : "Shut");
    // Lets Shut run out, so the second pass begins from Idle as well.
    Frames(7);
  }
}

}  // namespace
