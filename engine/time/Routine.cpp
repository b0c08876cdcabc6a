/*
 * Runs coroutines and delayed calls as tasks that belong to a component. Start and Call take a
 * task from a pool and link it into its owner's list. A wait puts a numbered entry into a timer
 * queue or the step list; RunDue, RunReal and RunSteps hand the due entries to Resume, which runs
 * one step and then lets the task wait again or ends it through Finish. A task knows its outermost
 * routine and the innermost one that waits, so nested routines go on at the leaf.
 */
#include "engine/time/Routine.h"

#include <array>
#include <memory>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/World.h"
#include "engine/time/TimerQueue.h"

// A running routine or a delayed call. Used again after its end; an odd life is alive.
struct ScheduledTask {
  Component* owner = nullptr;
  OperationKey name;
  ScheduledTask* next = nullptr;  // of the owner's tasks
  uint32_t life = 0;
  uint32_t wait = 0;  // counts its waits, so that an outdated timer is known
  bool running = false, ended = false;

  Routine::Handle root, leaf;  // routine: the outermost and the one that waits
  std::function<bool()> until;
  std::function<void()> call;  // delayed call
  float every = -1;
  bool real = false;
};

namespace {

std::vector<std::unique_ptr<ScheduledTask>> tasks;
std::vector<ScheduledTask*> freeTasks;
TimerQueue gameTimers, realTimers;
std::vector<Timer> due;
std::vector<std::pair<ScheduledTask*, uint32_t>> stepWaits, stepsDue;
uint64_t asked = 0;

// Tasks are recycled but not freed, so an outdated timer or handle can still read its task and see
// that the numbers differ. Life goes 0, 1 in use, 2 free, 3 in use again.
ScheduledTask& NewTask(Component& owner, OperationKey name) {
  if (freeTasks.empty()) {
    tasks.push_back(std::make_unique<ScheduledTask>());
    freeTasks.push_back(tasks.back().get());
  }
  ScheduledTask& task = *freeTasks.back();
  freeTasks.pop_back();
  task.life++;
  task.owner = &owner;
  task.name = name;
  task.running = task.ended = false;
  task.every = -1;
  task.real = false;
  return task;
}

void PutTimer(ScheduledTask& task, double seconds, bool real) {
  const double now = real ? Time::unscaledNow : Time::now;
  (real ? realTimers : gameTimers).Push({now + seconds, ++asked, &task, ++task.wait, Time::frame});
}

// Frames of routines are used again: starting and ending them costs no allocation either.
constexpr size_t kFrameUnit = 64, kFrameSizes = 64;
struct FreeFrame {
  FreeFrame* next;
};
std::array<FreeFrame*, kFrameSizes> freeFrames{};

}  // namespace

void* Routine::promise_type::operator new(size_t size) {
  // Rounds up to units of 64 bytes: 100 bytes take 2 units, and above 4032 bytes the general heap
  // serves. Delete must reckon the same way to find the same list.
  const size_t units = (size + kFrameUnit - 1) / kFrameUnit;
  if (units >= kFrameSizes) return ::operator new(size);
  if (FreeFrame* frame = freeFrames[units]) {
    freeFrames[units] = frame->next;
    return frame;
  }
  return ::operator new(units* kFrameUnit);
}

void Routine::promise_type::operator delete(void* memory, size_t size) noexcept {
  const size_t units = (size + kFrameUnit - 1) / kFrameUnit;
  if (units >= kFrameSizes) return ::operator delete(memory);
  freeFrames[units] = new (memory) FreeFrame{freeFrames[units]};
}

std::coroutine_handle<> Routine::await_suspend(Handle parent) {
  ScheduledTask* task = parent.promise().task;
  if (Scheduler::IsStopped(*task)) return std::noop_coroutine();
  // The inner routine joins the parent's task and becomes its leaf, so the next timer resumes it
  // and not the parent.
  handle_.promise().task = task;
  handle_.promise().parent = parent;
  task->leaf = handle_;
  return handle_;
}

std::coroutine_handle<> Routine::promise_type::Back::await_suspend(Handle ended) const noexcept {
  ScheduledTask* task = ended.promise().task;
  task->leaf = ended.promise().parent;
  // An empty parent means that the outermost routine has ended; Resume sees the empty leaf and
  // finishes the task.
  if (!task->leaf || task->ended) return std::noop_coroutine();
  return task->leaf;
}

template <class W>
void Routine::promise_type::Pause<W>::await_suspend(Handle waiting) {
  ScheduledTask& task = *waiting.promise().task;
  if (!Scheduler::IsStopped(task)) Scheduler::Wait(task, std::move(wait));
}
// Routines elsewhere link against these, so a new kind of wait needs its line here too.
template struct Routine::promise_type::Pause<Seconds>;
template struct Routine::promise_type::Pause<RealSeconds>;
template struct Routine::promise_type::Pause<NextStep>;
template struct Routine::promise_type::Pause<Until>;

Routine PlayerSeconds(float seconds) {
  for (; seconds > 0; seconds -= Time::unscaledDelta) co_await NextFrame();
}

bool RoutineHandle::IsRunning() const { return task_ && task_->life == life_ && !task_->ended; }
void RoutineHandle::Stop() {
  if (IsRunning()) Scheduler::Finish(*task_);
}

bool Scheduler::IsStopped(const ScheduledTask& task) { return task.ended; }
void Scheduler::Wait(ScheduledTask& task, Seconds wait) { PutTimer(task, wait.value, false); }
void Scheduler::Wait(ScheduledTask& task, RealSeconds wait) { PutTimer(task, wait.value, true); }
void Scheduler::Wait(ScheduledTask& task, NextStep) { stepWaits.push_back({&task, ++task.wait}); }
void Scheduler::Wait(ScheduledTask& task, Until wait) {
  // Polling: Resume asks the condition when this zero wait ends, and puts in another while it is
  // false.
  task.until = std::move(wait.done);
  PutTimer(task, 0, false);
}

RoutineHandle Scheduler::Start(Component& owner, OperationKey name, Routine routine) {
  ScheduledTask& task = NewTask(owner, name);
  task.next = owner.tasks_;
  owner.tasks_ = &task;
  // Takes the frame from the routine, whose destructor would otherwise destroy it.
  task.root = task.leaf = std::exchange(routine.handle_, {});
  task.root.promise().task = &task;
  RoutineHandle handle;
  handle.task_ = &task;
  // Noted before Resume: a routine that ends in its first step raises the life there, and the
  // handle then says that it is not running.
  handle.life_ = task.life;
  Resume(task);
  return handle;
}

void Scheduler::Call(Component& owner, OperationKey name, std::function<void()> call, float first,
                     float every, bool real) {
  owner.MustLive();
  ScheduledTask& task = NewTask(owner, name);
  task.next = owner.tasks_;
  owner.tasks_ = &task;
  task.call = std::move(call);
  task.every = every;
  task.real = real;
  PutTimer(task, first, real);
}

// One step of a routine, or one delayed call. What goes wrong ends this task alone.
void Scheduler::Resume(ScheduledTask& task) {
  // Lets Finish see that the task is in its own step, where destroying the frame would pull it
  // from under the running code.
  task.running = true;
  const bool fine = World::Guard(*task.owner, task.root ? "a routine" : "a delayed call", [&] {
    if (!task.root) return task.call();
    if (task.until) {
      if (!task.until()) return PutTimer(task, 0, false);
      task.until = nullptr;
    }
    task.leaf.resume();
  });
  task.running = false;
  // A delayed call with a negative `every` runs once; with 0 it comes again each frame.
  const bool over = task.root ? !fine || !task.leaf || task.root.done() : task.every < 0;
  if (task.ended || over) {
    Finish(task);
  } else if (!task.root) {
    PutTimer(task, task.every, task.real);
  }
}

void Scheduler::Finish(ScheduledTask& task) {
  task.ended = true;
  if (task.running) return;  // it finishes its present step first
  for (ScheduledTask** link = &task.owner->tasks_; *link; link = &(*link)->next) {
    if (*link != &task) continue;
    *link = task.next;
    break;
  }
  // Even again: handles and waiting timers no longer match.
  task.life++;
  task.wait++;
  // Taken out and destroyed last: destructors in the frame or closure may start tasks, and find
  // this one already put away. Destroying the root also destroys the nested routines it holds.
  const Routine::Handle root = std::exchange(task.root, {});
  task.leaf = {};
  task.until = nullptr;
  const std::function<void()> call = std::exchange(task.call, nullptr);
  freeTasks.push_back(&task);
  if (root) root.destroy();
}

void Scheduler::StopRoutines(Component& owner, OperationKey name) {
  for (ScheduledTask* task = owner.tasks_; task;) {
    // Read first, since Finish frees the task for reuse, and a new use changes its link.
    ScheduledTask* next = task->next;
    if (task->root && !task->ended && (name.IsNone() || task->name == name)) Finish(*task);
    task = next;
  }
}

void Scheduler::CancelCalls(Component& owner, OperationKey name) {
  for (ScheduledTask* task = owner.tasks_; task;) {
    ScheduledTask* next = task->next;
    if (!task->root && !task->ended && (name.IsNone() || task->name == name)) Finish(*task);
    task = next;
  }
}

bool Scheduler::IsPending(const Component& owner, OperationKey name) {
  for (ScheduledTask* task = owner.tasks_; task; task = task->next)
    if (!task->ended && task->name == name) return true;
  return false;
}

void Scheduler::End(Component& owner) {
  StopRoutines(owner, {});
  CancelCalls(owner, {});
}

void Scheduler::RunDue() {
  gameTimers.TakeDue(Time::now, Time::frame, due);
  // The numbers are compared just before each resume, because an earlier task may have stopped a
  // later one.
  for (size_t i = 0; i < due.size(); i++)
    if (due[i].task->wait == due[i].wait) Resume(*due[i].task);
}

void Scheduler::RunReal() {
  std::vector<Timer> now;
  realTimers.TakeDue(Time::unscaledNow, Time::frame, now);
  for (const Timer& timer : now)
    if (timer.task->wait == timer.wait) Resume(*timer.task);
}

void Scheduler::RunSteps() {
  stepsDue.clear();
  // A NextStep asked from here on goes into the emptied list and waits for the next call.
  stepsDue.swap(stepWaits);
  for (auto [task, wait] : stepsDue)
    if (task->wait == wait) Resume(*task);
}

void Scheduler::Reset() {
  gameTimers.Clear();
  realTimers.Clear();
  stepWaits.clear();
}
