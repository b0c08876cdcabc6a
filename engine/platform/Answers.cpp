/*
 * Keeps callbacks with a countdown in a list behind a mutex and runs those that are due once a
 * frame, in the input phase. Any thread may add one; the rest happens on the thread that delivers.
 */
#include "engine/platform/Answers.h"

#include <algorithm>
#include <exception>
#include <mutex>
#include <utility>
#include <vector>

#include "engine/object/World.h"
#include "engine/platform/AtQuit.h"
#include "engine/platform/Log.h"

AT_QUIT(DropAnswers())

namespace {
struct Waiting {
  std::function<void()> answer;
  float left;  // real seconds
};
std::mutex lock;
std::vector<Waiting> waiting;

bool sceneIsNew = false;  // nobody in it has started, however long it took to load

void Turn() {
  // The first turn after a scene change is skipped, so the loading time is not taken off anybody's
  // countdown.
  if (!std::exchange(sceneIsNew, false)) DeliverAnswers(Time::unscaledDelta);
}

[[maybe_unused]] const bool known = World::AtPhase(Phase::Input, Turn) &&
                                    World::AtPhase(Phase::SceneChanged, [] { sceneIsNew = true; });
}  // namespace

void AnswerLater(std::function<void()> answer, float realSeconds) {
  std::lock_guard guard(lock);
  waiting.push_back({std::move(answer), realSeconds});
}

void DeliverAnswers(float realSeconds) {
  std::vector<Waiting> due;
  {
    // The lock covers just the sorting out. An answer may call `AnswerLater` itself, which would
    // otherwise block on this mutex; what it adds waits for the next delivery.
    std::lock_guard guard(lock);
    for (Waiting& each : waiting) each.left -= realSeconds;
    const auto late = std::stable_partition(waiting.begin(), waiting.end(),
                                            [](const Waiting& w) { return w.left > 0; });
    due.assign(std::move_iterator(late), std::move_iterator(waiting.end()));
    waiting.erase(late, waiting.end());
  }
  for (const Waiting& each : due) try {
      each.answer();
    } catch (const std::exception& failure) {
      Error("Answers", "an answer from outside was not handled: {}", failure.what());
    }
}

void DropAnswers() {
  std::lock_guard guard(lock);
  waiting.clear();
}
