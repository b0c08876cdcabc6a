/*
 * Changes values of entities over time. The factory functions build a step that knows how to read
 * and write its value, and put it into a run of its own; a Sequence copies such steps into one run
 * at set starts. AdvanceAll, hooked to the Tweens phase, moves the clocks of the runs, and Play
 * begins and writes the steps that the position has reached. The shared owners table notes which
 * step began last on an axis of a property, so of two tweens on one axis the newer writes. Ended
 * runs are only marked, and removed after the pass.
 */
#include "engine/time/Tween.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <unordered_map>
#include <vector>

#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"

struct TweenStep {
  float start = 0, length = 0;
  EaseKind ease = OutQuadratic;
  Ref<Entity> target;
  bool hadTarget = false;
  // Property 0 has no owner and is written whole; axes is a bit mask, 1 for x, 2 for y, 4 for z.
  int property = 0, axes = 0;
  bool relative = false;
  std::function<vec4()> read;
  std::function<void(vec4)> write;
  std::function<vec4(float)> offset;  // punch and shake
  Callback<> call;                    // in place of a value
  vec4 from{0}, to{0};
  uint64_t begun = 0;  // the count of beginnings; 0: not yet
  bool done = false;
  // A step without a target from the start, such as a call, is not dropped.
  bool IsDropped() const { return hadTarget && !target; }
};

struct TweenRun {
  std::vector<TweenStep> steps;
  float length = 0, clock = 0, delay = 0, lastStart = 0;
  EaseKind ease = Linear;
  bool unscaled = false, over = false;
  bool repeats = false, backAndForth = false, backwards = false;
  std::vector<Callback<>> then;
};

namespace {

struct Owner {  // who writes a property
  uint64_t axis[4];
};
struct Channel {
  Ref<Entity> target;
  int property;
  bool operator==(const Channel& other) const {
    return target == other.target && property == other.property;
  }
};
struct ChannelHash {
  size_t operator()(const Channel& c) const {
    return std::hash<Ref<Entity>>()(c.target) * 31 + c.property;
  }
};

std::unordered_map<Channel, Owner, ChannelHash> owners;
uint64_t beginnings = 0;

std::vector<std::shared_ptr<TweenRun>> runs;

std::shared_ptr<TweenRun> NewRun() {
  runs.push_back(std::make_shared<TweenRun>());
  return runs.back();
}

// What a punch or shake that still runs will go back to: the next one goes back there too.
vec4 RestOf(const TweenStep& next) {
  // A punch that started at x 5 may now stand at 5.3; a second one begun then takes 5, not 5.3,
  // for the axes the first still owns.
  vec4 rest = next.read();
  const Owner& owner = owners[{next.target, next.property}];
  const auto take = [&](const TweenStep& step) {
    const bool isRunning = step.offset && step.begun && !step.done;
    if (!isRunning || step.target != next.target || step.property != next.property) return;
    for (int i = 0; i < 4; i++)
      if (owner.axis[i] == step.begun) rest[i] = step.from[i];
  };
  for (const auto& run : runs)
    if (!run->over) std::ranges::for_each(run->steps, take);
  return rest;
}

void Begin(TweenStep& step) {
  step.begun = ++beginnings;
  if (!step.read) return;
  // Must come before the owner changes below: RestOf also meets this step in its run, and only the
  // missing ownership keeps it from taking its own unset `from`.
  step.from = step.offset ? RestOf(step) : step.read();
  // Added once, as a step begins once: a MoveBy of 2 from 3 goes to 5, and a loop repeats 3 to 5.
  if (step.relative) step.to += step.from;
  if (!step.property) return;
  Owner& owner = owners[{step.target, step.property}];
  for (int i = 0; i < 4; i++)
    if (step.axes & 1 << i) owner.axis[i] = step.begun;
}

void Write(TweenStep& step, float t) {
  if (!step.write) return;
  const float eased = t >= 1 ? 1 : Eased(step.ease, t);
  const vec4 value = step.offset ? step.from + step.offset(t)
                     : t >= 1    ? step.to
                                 : step.from + (step.to - step.from) * eased;
  if (!step.property) return step.write(value);
  const Owner& owner = owners[{step.target, step.property}];
  // Read anew, so that axes another tween moves keep their value. A step that lost its axes runs
  // on to its end without writing.
  vec4 now = step.read();
  bool writes = false;
  for (int i = 0; i < 4; i++) {
    if (!(step.axes & 1 << i) || owner.axis[i] != step.begun) continue;
    now[i] = value[i];
    writes = true;
  }
  if (writes) step.write(now);
}

std::string WhereIs(const Entity* entity) {
  if (const auto* object = dynamic_cast<const SceneObject*>(entity)) return object->Path();
  if (const auto* component = dynamic_cast<const Component*>(entity)) return component->Where();
  return "a tween";
}

// One that fails ends alone: what comes after it still happens.
void Tell(const Callback<>& call) {
  const Entity* owner = call.Owner();
  try {
    call();
  } catch (const std::exception& error) {
    Error(WhereIs(owner), "a tween's call failed: {}", error.what());
  }
}

void Play(TweenRun& run, float position, bool atEnd) {
  const bool mayGoBack = run.ease != Linear;
  for (size_t i = 0; i < run.steps.size() && !run.over; i++) {
    TweenStep& step = run.steps[i];
    // An eased sequence can go back before the start of a step; one that has begun is still
    // written then, with t 0.
    if (step.done || step.IsDropped() || (position < step.start && !atEnd && !step.begun)) continue;
    if (!step.begun) Begin(step);
    const float t = atEnd             ? 1
                    : step.length > 0 ? std::clamp((position - step.start) / step.length, 0.f, 1.f)
                                      : 1;
    if (step.call) {
      // Set before the call, which may move the steps and leave this reference dangling.
      step.done = true;
      Tell(Callback<>(step.call));  // a copy: the call may add steps
      continue;
    }
    Write(step, run.backwards ? 1 - t : t);
    // Under an ease of the whole run a value step is not closed, since the position may return to
    // it.
    step.done = t >= 1 && !mayGoBack;
  }
}

void End(TweenRun& run) {
  // Marked and emptied first, so a Complete from one of the calls does not run them again.
  run.over = true;
  for (const auto& call : std::exchange(run.then, {})) Tell(call);
}

// A sequence goes on while one of them is left.
bool LostItsTargets(const TweenRun& run) {
  const auto writes = [](const TweenStep& step) { return step.write && !step.IsDropped(); };
  return std::ranges::any_of(run.steps, &TweenStep::IsDropped) &&
         std::ranges::none_of(run.steps, writes);
}

float Warped(const TweenRun& run, float time) {
  // Halfway through 4 s with InQuadratic the share .5 becomes .25, the position 1 s. The clamp
  // below keeps back and elastic eases within the sequence.
  const float share = run.length > 0 ? std::clamp(time / run.length, 0.f, 1.f) : 1;
  return std::clamp(Eased(run.ease, share), 0.f, 1.f) * run.length;
}

void Advance(TweenRun& run) {
  if (!run.unscaled && Time::paused) return;
  run.clock += run.unscaled ? Time::unscaledDelta : Time::delta;
  if (run.clock < run.delay) return;
  if (LostItsTargets(run)) {
    // Not through End, so the AtEnd calls are not made.
    run.over = true;
    return;
  }
  const float time = run.clock - run.delay;
  // Summed frame times may fall just short of the length.
  const bool atEnd = time >= run.length - 0.00001f;
  Play(run, run.ease == Linear ? time : Warped(run, time), atEnd);
  if (!atEnd || run.over) return;
  if (!run.repeats) return End(run);
  // The surplus goes into the next round: length 1 at time 1.02 starts again at .02, without the
  // delay.
  run.clock = run.delay + std::max(0.f, time - run.length);
  if (run.backAndForth) run.backwards = !run.backwards;
  for (TweenStep& step : run.steps) step.done = false;  // from the same start value
}

std::string WhereIs(const TweenRun& run) {
  const auto aims = [](const TweenStep& step) { return step.target != nullptr; };
  const auto step = std::ranges::find_if(run.steps, aims);
  return WhereIs(step == run.steps.end() ? nullptr : step->target.get());
}

void AdvanceAll() {
  // The count is fixed first: runs that calls add begin with the next pass. The copied pointer
  // keeps the run alive and reachable while `runs` grows.
  for (size_t i = 0, n = runs.size(); i < n; i++) {
    const std::shared_ptr<TweenRun> run = runs[i];
    if (run->over) continue;
    try {
      Advance(*run);
    } catch (const std::exception& error) {
      Error(WhereIs(*run), "a tween failed: {}", error.what());
      run->over = true;
    }
  }
  std::erase_if(runs, [](const auto& run) { return run->over; });
  if (runs.empty())
    owners.clear();
  else if (owners.size() > 1000)
    std::erase_if(owners, [](const auto& owner) { return !owner.first.target; });
}

const bool registered = World::AtPhase(Phase::Tweens, AdvanceAll);

}  // namespace

// ---------------------------------------------------------------------------- of both kinds
TweenHandle& TweenHandle::Unscaled() { return run_->unscaled = true, *this; }
TweenHandle& TweenHandle::Delay(float seconds) { return run_->delay = seconds, *this; }
TweenHandle& TweenHandle::AtEnd(Callback<> call) {
  return run_->then.push_back(std::move(call)), *this;
}

bool TweenHandle::IsRunning() const { return run_ && !run_->over; }
void TweenHandle::Stop() {
  if (run_) run_->over = true;
}
void TweenHandle::Complete() {
  if (!IsRunning()) return;
  const std::shared_ptr<TweenRun> run = run_;  // a call may give this handle another one
  // Plays the steps not yet begun too, with their calls, and brings each value to its end at once.
  Play(*run, run->length, true);
  if (!run->over) End(*run);
}

void StopTweens(const SceneObject* target) {
  // The whole run stops where it is, also a sequence with other targets, and makes no AtEnd calls.
  for (const auto& run : runs)
    if (std::ranges::any_of(run->steps, [&](const TweenStep& step) {
          return step.hadTarget && step.target == target;
        }))
      run->over = true;
}

// ------------------------------------------------------------------------------------ tweens
Tween::Tween(TweenStep step) {
  // It plays from the next pass even if nobody keeps the handle; the start value is read when the
  // step begins, not here.
  run_ = NewRun();
  run_->length = step.length;
  run_->steps.push_back(std::move(step));
}
Tween& Tween::Ease(EaseKind ease) { return run_->steps.front().ease = ease, *this; }
TweenHandle& Tween::Loop() { return run_->repeats = true, *this; }
TweenHandle& Tween::PingPong() { return run_->backAndForth = true, Loop(); }

// --------------------------------------------------------------------------------- sequences
Sequence::Sequence() { run_ = NewRun(); }

Sequence& Sequence::Insert(float at, const Tween& tween) {
  tween.run_->over = true;  // it is played here
  // Only the step is taken: delay, loop and AtEnd calls of the tween stay with its ended run.
  TweenStep step = tween.run_->steps.front();
  step.start = at;
  run_->lastStart = at;
  run_->length = std::max(run_->length, at + step.length);
  run_->steps.push_back(std::move(step));
  return *this;
}
Sequence& Sequence::Append(const Tween& step) { return Insert(run_->length, step); }
// In a new sequence an Append of 1 s and a Join of 2 s both start at 0; the length is then 2,
// where the next Append starts.
Sequence& Sequence::Join(const Tween& step) { return Insert(run_->lastStart, step); }
Sequence& Sequence::Wait(float seconds) { return run_->length += seconds, *this; }
// Leaves lastStart alone: a Join after it still starts with the step before the call.
Sequence& Sequence::AddCall(Callback<> call) {
  TweenStep step;
  step.start = run_->length;
  step.call = std::move(call);
  run_->steps.push_back(std::move(step));
  return *this;
}
Sequence& Sequence::Ease(EaseKind ease) { return run_->ease = ease, *this; }

// ------------------------------------------------------------------------------ what they change
namespace {
TweenStep StepOf(TweenTarget target, vec4 to, float seconds) {
  TweenStep step;
  step.length = seconds;
  step.target = target.target;
  step.hadTarget = true;
  step.property = target.property;
  step.axes = target.axes;
  step.relative = target.relative;
  step.read = std::move(target.read);
  step.write = std::move(target.write);
  step.to = to;
  return step;
}
// The closures keep a bare pointer and count on Play to skip a step whose target is gone.
TweenTarget Place(SceneObject* o, int axes, bool relative = false) {
  return {o,
          kPlace,
          axes,
          [o] { return vec4(o->LocalPosition(), 0); },
          [o](vec4 v) { o->SetLocalPosition(vec3(v)); },
          relative};
}

TweenTarget ScaleOf(SceneObject* o) {
  return {o, kScale, 7, [o] { return vec4(o->Scale(), 0); }, [o](vec4 v) { o->SetScale(vec3(v)); }};
}

// The offset is added to the start value, so it must be 0 at t 1 for the target to come back.
Tween Swerve(TweenTarget target, float seconds, std::function<vec4(float)> offset) {
  TweenStep step = StepOf(std::move(target), vec4(0), seconds);
  step.offset = std::move(offset);
  return Tween(std::move(step));
}
}  // namespace

Tween Animate(TweenTarget target, vec4 to, float seconds) {
  return Tween(StepOf(std::move(target), to, seconds));
}

Tween MoveTo(SceneObject* o, vec3 local, float seconds) {
  return Animate(Place(o, 7), vec4(local, 0), seconds);
}
Tween MoveXTo(SceneObject* o, float x, float seconds) {
  return Animate(Place(o, 1), {x, 0, 0, 0}, seconds);
}
Tween MoveYTo(SceneObject* o, float y, float seconds) {
  return Animate(Place(o, 2), {0, y, 0, 0}, seconds);
}
Tween MoveBy(SceneObject* o, vec3 by, float seconds) {
  return Animate(Place(o, 7, true), vec4(by, 0), seconds);
}
Tween MoveWorldTo(SceneObject* o, vec3 world, float seconds) {
  // The same property as the local moves, so world and local moves take axes from each other.
  return Animate({o, kPlace, 7, [o] { return vec4(o->Position(), 0); },
                  [o](vec4 v) { o->SetPosition(vec3(v)); }},
                 vec4(world, 0), seconds);
}
Tween ScaleTo(SceneObject* o, vec3 scale, float seconds) {
  return Animate(ScaleOf(o), vec4(scale, 0), seconds);
}
Tween ScaleTo(SceneObject* o, float scale, float seconds) {
  return ScaleTo(o, vec3(scale), seconds);
}
Tween TurnZTo(SceneObject* o, float degrees, float seconds) {
  return Animate({o, kTurn, 4,
                  [=] {  // -2 reads as 358: from there to 1 would be nearly a whole round
                    const vec3 now = o->LocalEuler();
                    // From 358 to 1 the remainder of 357 is -3, so the start is -2 and the turn is
                    // 3 degrees.
                    return vec4(now.x, now.y, degrees + std::remainder(now.z - degrees, 360.f), 0);
                  },
                  [o](vec4 v) { o->SetLocalEuler(vec3(v)); }},
                 {0, 0, degrees, 0}, seconds);
}

namespace {
std::function<vec4(float)> DyingSwing(vec3 strength, float seconds, int vibrato, float elasticity) {
  return [=](float t) {
    // The number of half swings is vibrato times seconds: 10 over .4 s gives 4. The factor 1 - t
    // lets them fade.
    const float swing = std::sin(t * std::numbers::pi_v<float> *
                                 static_cast<float>(std::max(1, vibrato)) * seconds) *
                        (1 - t);
    // Elasticity scales the swings against strength: at 0 there are none.
    return vec4(strength * (swing < 0 ? swing * elasticity : swing), 0) * (t >= 1 ? 0.f : 1.f);
  };
}
}  // namespace

Tween Punch(SceneObject* o, vec3 strength, float seconds, int vibrato, float elasticity) {
  return Swerve(Place(o, 7), seconds, DyingSwing(strength, seconds, vibrato, elasticity));
}
Tween PunchScale(SceneObject* o, float strength, float seconds, int vibrato) {
  return Swerve(ScaleOf(o), seconds, DyingSwing(vec3(strength), seconds, vibrato, 1));
}

Tween Shake(SceneObject* o, float seconds, float strength) {
  // There and back again: a camera that follows it softly trembles, but does not drift.
  return Swerve(Place(o, 7), seconds, [strength, way = vec2(0), isBack = true](float t) mutable {
    if (t >= 1) return vec4(0);
    // Every second write undoes the one before, so a pair sums to 0; the first of each pair draws
    // a new direction from Chance.
    isBack = !isBack;
    way = isBack ? -way : Chance::InCircle() * strength;
    return vec4(way.x, way.y, 0, 0);
  });
}

Tween CountTo(Entity* owner, float from, float to, float seconds, std::function<void(float)> set) {
  TweenStep step;
  step.length = seconds;
  step.target = owner;
  // Without an owner it cannot be dropped and runs until it ends or is stopped. With no read and
  // no property, the value goes straight to `set`.
  step.hadTarget = owner != nullptr;
  step.write = [set = std::move(set)](vec4 v) { set(v.x); };
  step.from = {from, 0, 0, 0};
  step.to = {to, 0, 0, 0};
  return Tween(std::move(step));
}
