// Routines read as what happens, over many frames:
//
//   Routine Boss::Charge() {
//     co_await Play("Roar");          // another routine
//     co_await Seconds(1.5f);
//     co_await Until([&] { return IsNear(); });
//   }
//   StartRoutine(&Boss::Charge);
//
// Waits and delayed calls share one queue: by due time, ties in the order of asking. A wait ends in
// the first frame at or after its time, never in the frame that began it, and carries nothing over.
#pragma once
#include <coroutine>
#include <cstdint>
#include <cstring>
#include <functional>
#include <type_traits>
#include <utility>

class Component;
struct ScheduledTask;

struct Seconds {  // game time
  explicit Seconds(float value) : value(value) {}
  float value;
};
struct RealSeconds {  // also in a pause
  explicit RealSeconds(float value) : value(value) {}
  float value;
};
struct NextFrame {};
struct NextStep {};  // the next physics step
struct Until {       // asked once a frame, from the next one on
  template <class F>
  explicit Until(F condition) : done(condition) {
    static_assert(
        std::is_trivially_destructible_v<F>,
        "capture this, references or numbers: g++ 12 destroys closures in co_await twice");
  }
  std::function<bool()> done;
};

struct OperationKey {  // a member pointer as a name that can be compared
  uintptr_t a = 0, b = 0;
  OperationKey() = default;
  template <class F>
  OperationKey(F operation) {
    static_assert(sizeof operation == sizeof *this);
    std::memcpy(this, &operation, sizeof *this);
  }
  bool operator==(const OperationKey&) const = default;
  bool IsNone() const { return !a && !b; }
};

class RoutineHandle {
 public:
  RoutineHandle() = default;
  bool IsRunning() const;
  void Stop();

 private:
  friend class Scheduler;
  ScheduledTask* task_ = nullptr;
  uint32_t life_ = 0;
};

class Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Routine& operator=(Routine&&) = delete;
  ~Routine() {
    if (handle_) handle_.destroy();
  }

  // Awaiting a routine runs it as a part of the one that waits.
  bool await_ready() const noexcept { return false; }
  std::coroutine_handle<> await_suspend(Handle parent);
  void await_resume() const noexcept {}

 private:
  friend class Scheduler;
  explicit Routine(Handle handle) : handle_(handle) {}
  Handle handle_;
};

// Of the player: as long at every speed of the game. A pause does not count.
Routine PlayerSeconds(float seconds);

class Scheduler {
 public:
  static RoutineHandle Start(Component& owner, OperationKey name, Routine routine);
  static void StopRoutines(Component& owner, OperationKey name);  // no name: all
  static void Call(Component& owner, OperationKey name, std::function<void()> call, float first,
                   float every, bool real);
  static void CancelCalls(Component& owner, OperationKey name);
  static bool IsPending(const Component& owner, OperationKey name);
  static void End(Component& owner);  // everything it waits for

  static void RunDue();    // once a frame, not in a pause
  static void RunReal();   // once a frame
  static void RunSteps();  // once a physics step
  static void Reset();

 private:
  friend class RoutineHandle;
  friend struct Routine::promise_type;
  friend class Routine;
  static void Wait(ScheduledTask& task, Seconds);
  static void Wait(ScheduledTask& task, RealSeconds);
  static void Wait(ScheduledTask& task, NextStep);
  static void Wait(ScheduledTask& task, Until);
  static void Resume(ScheduledTask& task);
  static void Finish(ScheduledTask& task);
  static bool IsStopped(const ScheduledTask& task);
};

struct Routine::promise_type {
  ScheduledTask* task = nullptr;
  Handle parent;

  static void* operator new(size_t size);
  static void operator delete(void* memory, size_t size) noexcept;

  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  struct Back {  // at the end: on with the routine that waited for this one
    bool await_ready() const noexcept { return false; }
    std::coroutine_handle<> await_suspend(Handle ended) const noexcept;
    void await_resume() const noexcept {}
  };
  Back final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { throw; }

  template <class W>
  struct Pause {
    explicit Pause(W wait) : wait(std::move(wait)) {}
    W wait;
    bool await_ready() const noexcept { return false; }
    void await_suspend(Handle waiting);
    void await_resume() const noexcept {}
  };
  Pause<Seconds> await_transform(Seconds wait) { return Pause<Seconds>(wait); }
  Pause<Seconds> await_transform(NextFrame) { return Pause<Seconds>(Seconds(0)); }
  Pause<RealSeconds> await_transform(RealSeconds wait) { return Pause<RealSeconds>(wait); }
  Pause<NextStep> await_transform(NextStep wait) { return Pause<NextStep>(wait); }
  Pause<Until> await_transform(Until wait) { return Pause<Until>(std::move(wait)); }
  Pause<Until> await_transform(RoutineHandle other) {
    return Pause<Until>(Until([other] { return !other.IsRunning(); }));
  }
  Routine&& await_transform(Routine&& routine) { return std::move(routine); }
};
