/*
 * Follows objects and components from creation to destruction and checks the order of callbacks,
 * references, copies, errors, named operations and places in space. Talker notes its callbacks in
 * the shared list said, and the other components interfere from within theirs, for example by
 * adding or hiding objects. The world is shared by the tests, so the fixture clears the list
 * before each one and resets the world after it. Showing an object creates and enables its
 * components at once; Started, Update and the callbacks of destruction wait for World::Step.
 */
#include <gtest/gtest.h>

#include "engine/object/Event.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "tests/support/ExpectError.h"

namespace {

std::vector<std::string> said;

struct Talker : Component {
  static inline Ref<Talker> _instance;
  Ref<SceneObject> friendly;
  Ref<Talker> partner;
  std::vector<Ref<SceneObject>> others;
  int number = 0;
  FIELDS(friendly, partner, others, number)
  OPERATIONS(Say, Count)

  void Created() override { Note("created"); }
  void Enabled() override { Note("enabled"); }
  void Started() override { Note("started"); }
  void Disabled() override { Note("disabled"); }
  // The comparison with this still holds here, although the reference already reads none, so a
  // component can tell that it was the one referred to.
  void Destroyed() override { Note(_instance == this ? "destroyed owner" : "destroyed"); }
  void Say(std::string text) { Note(text); }
  // Runs up to its first wait when it is started, so count 0 is noted without a Step. The loop has
  // no end of its own.
  Routine Count() {
    for (int i = 0;; i++) {
      Note("count " + std::to_string(i));
      co_await Seconds(0.2f);
    }
  }
  void Note(const std::string& what) { said.push_back(object->name + " " + what); }
};
REGISTER(Talker, Component)

struct Loud : Talker {
  int loudness = 3;
  FIELDS(loudness)
  void Update() override { friendly->Show(false); }
};
REGISTER(Loud, Talker)

struct Host : Talker {  // brings a guest when it is created
  void Created() override {
    // The guest is an object of its own and is shown, so it is created and enabled inside this
    // call, before the host has finished its own Created.
    World::New("guest")->Add<Talker>();
    object->Add<Guest>();
    Talker::Created();
  }
  struct Guest : Component {
    void Started() override { said.push_back("added started"); }
  };
};
REGISTER(Host, Talker)
REGISTER(Host::Guest, Component)

struct Family : Component {};  // a base class without REGISTER

struct Heir : Family {  // leaves somebody behind
  void Destroyed() override { World::New("heir")->Add<Talker>(); }
};
// Family is not registered, so the next registered base is named here. Searches by Family find the
// heir all the same.
REGISTER(Heir, Component)

struct Guard : Component {  // keeps its neighbour switched off as long as it lives
  // The Talker must already be on the object, because Created looks it up as soon as Guard wakes.
  void Created() override { object->Get<Talker>()->Enable(false); }
  void Destroyed() override { object->Get<Talker>()->Enable(true); }
};
REGISTER(Guard, Component)

struct Objects : testing::Test {
  void SetUp() override { said.clear(); }
  void TearDown() override {
    World::Reset();
    Talker::_instance = nullptr;
  }
};

TEST_F(Objects, WhatIsAddedDuringCreatedWakesAloneAndStartsAfterTheOlderOnes) {
  SceneObject* host = World::New("host");
  // While the host is hidden nothing added to it or below it wakes, so Show(true) later wakes host
  // and child together.
  host->Show(false);
  host->Add<Host>();
  World::New("child", host)->Add<Talker>();
  host->Show(true);
  World::Step();
  // "host created" comes after the guest's lines because Host calls Talker::Created last. In
  // starting, what was added to the host follows right behind it, and the guest comes last
  // although it woke first.
  EXPECT_EQ(said, (std::vector<std::string>{"guest created", "guest enabled", "host created",
                                            "child created", "host enabled", "child enabled",
                                            "host started", "added started", "child started",
                                            "guest started"}));
}

TEST_F(Objects, AreFoundByAnyBaseClass) {
  SceneObject* top = World::New("top");
  auto* heir = World::New("child", top)->Add<Heir>();
  World::New("other", top)->Add<Talker>();
  EXPECT_EQ(World::All<Family>(), std::vector<Family*>{heir});
  EXPECT_EQ(World::All<Component>().size(), 2u);
  EXPECT_EQ(top->Below<Family>(), heir);
}

TEST_F(Objects, ACopyOfATreePointsIntoItselfAndKeepsOutsideReferences) {
  SceneObject* outside = World::New("outside");
  SceneObject* top = World::New("top");
  SceneObject* child = World::New("child", top);
  auto* a = top->Add<Talker>();
  auto* b = child->Add<Talker>();
  a->friendly = child;
  a->partner = b;
  // Covers the three cases of a reference: outside the tree, to a child, and to the root itself.
  // Only the first keeps its target in the copy.
  a->others = {outside, child, top};
  a->number = 7;
  SceneObject* copy = World::Instantiate(top);
  auto twin = copy->Get<Talker>();
  // Only the root's name is extended; the child is found under its old name below.
  EXPECT_EQ(copy->name, "top(Clone)");
  EXPECT_EQ(twin->friendly, copy->Child("child"));
  EXPECT_EQ(twin->partner->object, copy->Child("child"));
  EXPECT_EQ(twin->others[0], outside);
  EXPECT_EQ(twin->others[1], copy->Child("child"));
  EXPECT_EQ(twin->others[2], copy);
  EXPECT_EQ(twin->number, 7);
  EXPECT_EQ(a->partner, b);  // the original is as it was
}

TEST_F(Objects, ReferencesReadNoneFromTheMomentOfDestructionAndStillTellTheOwner) {
  SceneObject* top = World::New("top");
  Ref<Talker> talker = World::New("child", top)->Add<Talker>();
  Talker::_instance = talker;
  World::Destroy(top);
  EXPECT_FALSE(talker);
  EXPECT_THROW(talker->number = 1, NoneError);
  // Cleared after Destroy, so the two callbacks expected below must come from the Step.
  said.clear();
  World::Step();
  EXPECT_EQ(said, (std::vector<std::string>{"child disabled", "child destroyed owner"}));
  for (int i = 0; i < 100; i++) World::New("next")->Add<Talker>();  // the memory is used again
  // One of the new talkers may lie at the old address, so a reference that compared addresses
  // alone could come back to life.
  EXPECT_FALSE(talker);
}

TEST_F(Objects, TheDeadTakeNothingOn) {
  const std::pair<const char*, std::function<void(SceneObject & dead, Talker & talker)>> acts[] = {
      {"a component", [](auto& dead, auto&) { dead.template Add<Loud>(); }},
      {"a child", [](auto& dead, auto&) { World::New("child", &dead); }},
      {"a copy", [](auto& dead, auto&) { World::Instantiate(World::New("source"), &dead); }},
      {"another's child", [](auto& dead, auto&) { World::New("orphan")->SetParent(&dead); }},
      {"a new parent", [](auto& dead, auto&) { dead.SetParent(World::New("parent")); }},
      {"a delayed call", [](auto&, auto& talker) { talker.CallLater([] {}, 1); }},
      {"a routine", [](auto&, auto& talker) { talker.StartRoutine(&Talker::Count); }},
  };
  Talker& doer = *World::New("doer")->Add<Talker>();
  for (const auto& [what, act] : acts) {
    bool wentOn = false;
    // The refusal is thrown out of act. Inside a delayed call the world catches and logs it, so
    // wentOn stays false and the loop goes on to the next act.
    doer.CallLater(
        [&, act = act] {
          Talker& talker = *World::New("dead")->Add<Talker>();
          // The object stays in memory for now, so act can still use the plain references to it.
          World::Destroy(talker.object);
          act(*talker.object, talker);
          wentOn = true;
        },
        0);
    World::Step();
    EXPECT_FALSE(wentOn) << what;
  }
  ExpectError("is destroyed", std::ssize(acts));
}

TEST_F(Objects, TheDeadAreNotSwitchedOn) {
  SceneObject* object = World::New("o");
  object->Add<Talker>();
  object->Add<Guard>();
  World::Destroy(object);
  World::Step();
  // The one "disabled" stems from Guard::Created. When Guard is destroyed it switches the Talker
  // on again, and no second "enabled" may follow.
  EXPECT_EQ(said,
            (std::vector<std::string>{"o created", "o enabled", "o disabled", "o destroyed"}));
}

// Each screen of each visit to the menu listens to what lives as long as the game.
TEST_F(Objects, AnEventForgetsWhoIsGoneAlsoWhenItNeverHappens) {
  Event<> event;
  for (int visit = 0; visit < 3; visit++) {
    SceneObject* screen = World::New("Screen");
    event.Add(screen->Add<Talker>(), [] {});
    if (visit < 2) World::Destroy(screen);
  }
  // Two of three screens are gone. The event was not raised and the world made no Step, so
  // forgetting them cannot depend on either.
  EXPECT_EQ(event.Count(), 1u);
}

TEST_F(Objects, WhatIsMadeWhileASceneEndsEndsWithIt) {
  // The replacement builds nothing and reports success, so whatever is left after the Step comes
  // from the old scene.
  const auto usual = std::exchange(World::buildScene, [](const std::string&) { return true; });
  World::New("old")->Add<Heir>();
  World::LoadScene("next");
  World::Step();
  EXPECT_TRUE(World::Roots().empty());
  // The heir is born while the old scene is destroyed and goes through creation and destruction in
  // the same Step, without being started.
  EXPECT_EQ(said, (std::vector<std::string>{"heir created", "heir enabled", "heir disabled",
                                            "heir destroyed"}));
  // buildScene is static and World::Reset is not relied on to restore it, so later tests need it
  // put back here.
  World::buildScene = usual;
}

TEST_F(Objects, UsingWhatASearchDidNotFindNamesItInsteadOfCrashing) {
  LogRecorder log;
  Talker& talker = *World::New("card")->Add<Talker>();
  talker.CallLater([&] { talker.object->Child("Price/Icon")->Show(true); }, 0);
  talker.CallLater([&] { talker.Get<Loud>()->loudness++; }, 0);
  World::Step();
  ExpectError("there is no object 'Price/Icon'", 1);
  ExpectError("Loud", 1);
  // The source is the component that asked for the delayed call, even though the message is about
  // Loud.
  EXPECT_EQ(log.Lines().back().source, "card (Talker)");
}

TEST_F(Objects, HiddenObjectsAreCreatedWhenFirstShownAndParentsBeforeChildren) {
  SceneObject* top = World::New("top");
  top->Show(false);
  World::New("child", top)->Add<Talker>();
  // Added after the child's Talker and still created first: the order follows the tree, not the
  // time of adding.
  top->Add<Talker>();
  World::Step();
  EXPECT_TRUE(said.empty());
  top->Show(true);
  // Both are created before either is enabled, so Enabled can count on the whole tree being there.
  EXPECT_EQ(said, (std::vector<std::string>{"top created", "child created", "top enabled",
                                            "child enabled"}));
  said.clear();
  World::Step();
  EXPECT_EQ(said, (std::vector<std::string>{"top started", "child started"}));
}

TEST_F(Objects, AFailingCallbackEndsAloneAndIsNamed) {
  LogRecorder log;
  SceneObject* loud = World::New("loud");
  loud->Add<Loud>();  // its friend is none
  auto* after = World::New("after")->Add<Loud>();
  after->friendly = loud;
  // The Update of loud fails on its missing friend; that of after then hides loud, which proves
  // that the round went on.
  World::Step();
  ExpectError("Update failed", 1);
  EXPECT_EQ(log.Lines().back().source, "loud (Loud)");
  EXPECT_FALSE(loud->IsOn());  // the second one still had its turn
}

TEST_F(Objects, OperationsAreCalledByNameWithInheritedOnesAndRoutines) {
  SceneObject* object = World::New("o");
  object->Add<Loud>()->friendly = object;
  said.clear();
  object->Send("Say", "hello");
  object->Send("Count");
  // An unknown name is logged as an error and does not throw, so the test runs on.
  object->Send("Sing");
  EXPECT_EQ(said, (std::vector<std::string>{"o hello", "o count 0"}));
  ExpectError("has an operation 'Sing'", 1);
  // number is declared in Talker and is found through the base class named when Loud was
  // registered.
  EXPECT_NE(ClassOf<Loud>().FindField("number"), nullptr);
}

TEST(Transform, PlacesSurviveAChangeOfParent) {
  SceneObject* parent = World::New("p");
  parent->SetPosition({3, 1, -2});
  parent->SetEuler({0, 90, 0});
  parent->SetScale(2);
  SceneObject* child = World::New("c");
  child->SetPosition({5, 0, 0});
  child->SetForward({1, 0, 0});
  // The parent is moved, turned by 90 degrees and scaled by 2, so the child's local place has to
  // be worked out anew for it to stay at x 5.
  child->SetParent(parent);
  EXPECT_TRUE(Same(child->Position(), {5, 0, 0}));
  // The child moves by 1 and not by 2: the parent's scale acts on places below it, not on its own
  // move.
  parent->Move({1, 0, 0});
  EXPECT_TRUE(Same(child->Position(), {6, 0, 0}));
  EXPECT_LT(glm::length(child->Forward() - vec3(1, 0, 0)), 1e-4f);
  EXPECT_LT(glm::length(child->ToLocal(child->ToWorld({1, 2, 3})) - vec3(1, 2, 3)), 1e-4f);
  // Fixes the sense of turning: a positive angle about y takes right towards negative z, here to
  // about (0.866, 0, -0.5).
  EXPECT_LT(
      glm::length(FromEuler({0, 30, 0}) * kRight - vec3(std::cos(glm::radians(30.f)), 0, -.5f)),
      1e-5f);
  // 130 degrees has the same sine as 50, so ToEuler must tell the two apart.
  const vec3 euler = ToEuler(FromEuler({20, 130, 40}));
  EXPECT_LT(glm::length(euler - vec3(20, 130, 40)), 1e-2f);
  // This test does not use the Objects fixture, so it has to empty the world itself.
  World::Reset();
}

}  // namespace
