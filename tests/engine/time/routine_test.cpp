/*
 * Tests routines and delayed calls by the frame in which each step happens. A Worker writes down
 * every step with its frame number, and the tests start routines or calls on it, step the world
 * and compare the list. Waits are rounded up to whole frames: 0.2 s end in frame 11 and 0.1 s in
 * frame 6.
 */
#include <gtest/gtest.h>

#include <memory>

#include "engine/object/World.h"

namespace {

struct Worker : Component {
  std::vector<std::string> done;
  std::shared_ptr<int> shared = std::make_shared<int>(0);

  void Note(std::string what) { done.push_back(what + "@" + std::to_string(Time::frame - first)); }
  // Frames are counted from the worker's creation, so the numbers do not depend on earlier tests.
  int first = Time::frame;

  Routine Steps() {
    Note("a");
    co_await Seconds(0.2f);
    Note("b");
    co_await Inner("a text too long to lie in the string itself", shared);
    Note("c");
  }
  // Both arguments are taken by value because they must live in the routine across its waits. The
  // text is 43 characters long, so it needs memory of its own.
  Routine Inner(std::string text, std::shared_ptr<int> kept) {
    co_await NextFrame();
    Note(text.size() > 40 ? "inner" : "text lost");
    co_await Until([&] { return *kept == 1; });
  }
  Routine Suicide() {
    co_await NextFrame();
    World::Destroy(object);
    Note("still here");
    co_await NextFrame();
    Note("never");
  }
  Routine Restart() {
    co_await NextFrame();
    if (done.size() > 2) co_return;
    Note("again");
    // The routine stops itself while running, so its frame must last until this step is over.
    StopRoutine(&Worker::Restart);
    StartRoutine(&Worker::Restart);
  }
  void Late() { Note("late"); }
  void Often() { Note("often"); }
};
REGISTER(Worker, Component)

struct Routines : testing::Test {
  Worker* worker = World::New("worker")->Add<Worker>();
  void Frames(int n) {
    while (n-- > 0) World::Step();
  }
  void TearDown() override { World::Reset(); }
};

TEST_F(Routines, WaitsEndInTheFirstFrameAtOrAfterTheirTimeAndNestedOnesGoOn) {
  worker->StartRoutine(&Worker::Steps);
  Frames(13);
  EXPECT_EQ(worker->done, (std::vector<std::string>{"a@0", "b@11", "inner@12"}));
  *worker->shared = 1;
  Frames(2);
  EXPECT_EQ(worker->done.back(), "c@14");
  EXPECT_EQ(worker->shared.use_count(), 1);  // arguments are destroyed once
  EXPECT_FALSE(worker->IsRoutineRunning(&Worker::Steps));
}

TEST_F(Routines, HidingEndsRoutinesButNotDelayedCalls) {
  worker->StartRoutine(&Worker::Steps);
  worker->CallLater(&Worker::Late, 0.1f);
  worker->object->Show(false);
  Frames(20);
  EXPECT_EQ(worker->done, (std::vector<std::string>{"a@0", "late@6"}));
}

TEST_F(Routines, APauseStopsEveryWaitButRealOnes) {
  // The first step runs inside StartRoutine, hence a@0 even though time stops right after.
  worker->StartRoutine(&Worker::Steps);
  worker->CallLater(&Worker::Late, 0);
  worker->CallLaterReal(&Worker::Often, 0.1f);
  Time::SetScale(0);
  Frames(30);
  EXPECT_EQ(worker->done, (std::vector<std::string>{"a@0", "often@6"}));
  Time::SetScale(1);
  Frames(1);
  EXPECT_EQ(worker->done.back(), "late@31");
}

TEST_F(Routines, ARoutineMayDestroyItsObjectOrStartItselfAnewAndFinishesItsStep) {
  worker->StartRoutine(&Worker::Restart);
  Frames(5);
  EXPECT_EQ(worker->done, (std::vector<std::string>{"again@1", "again@2", "again@3"}));
  worker->done.clear();
  std::vector<std::string> seen;
  worker->StartRoutine(&Worker::Suicide);
  Ref<Worker> ref = worker;
  Frames(1);
  EXPECT_FALSE(ref);
  Frames(3);
}

// Even a delay of 0 waits for the next frame. Repeats count from the frame of the last call: 2 + 6
// = 8.
TEST_F(Routines, CallsRepeatCoexistAndAreCancelledByName) {
  worker->CallLater(&Worker::Late, 0);
  worker->CallLater(&Worker::Late, 0.05f);
  worker->CallRepeating(&Worker::Often, 0.02f, 0.1f);
  Frames(10);
  EXPECT_EQ(worker->done, (std::vector<std::string>{"late@1", "often@2", "late@3", "often@8"}));
  worker->CancelCalls(&Worker::Often);
  Frames(20);
  EXPECT_EQ(worker->done.size(), 4u);
}

}  // namespace
