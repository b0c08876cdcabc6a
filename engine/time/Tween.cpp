#include "engine/time/Tween.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <unordered_map>
#include <vector>

#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"

namespace {

struct Step {
  float start = 0, length = 0;
  EaseKind ease = OutQuadratic;
  Ref<Entity> target;
  bool hadTarget = false;
  int property = 0, axes = 0;
  bool relative = false;
  std::function<vec4()> read;
  std::function<void(vec4)> write;
  std::function<vec4(float)> offset;  // punch and shake
  Callback<> call;
  vec4 from{0}, to{0};
  uint64_t begun = 0;  // the count of beginnings; 0: not yet
  bool done = false;
  bool IsDropped() const { return hadTarget && !target; }
};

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

}  // namespace

struct TweenRun {
  std::vector<Step> steps;
  float length = 0, clock = 0, delay = 0, lastStart = 0;
  EaseKind ease = Linear;
  bool isSequence = false, unscaled = false, over = false;
  int repeats = 0;
  bool backAndForth = false, backwards = false;
  std::vector<Callback<>> then;
};

namespace {

std::vector<std::shared_ptr<TweenRun>> runs;

std::shared_ptr<TweenRun> NewRun() {
  runs.push_back(std::make_shared<TweenRun>());
  return runs.back();
}

void Begin(Step& step) {
  step.begun = ++beginnings;
  if (!step.read) return;
  step.from = step.read();
  if (step.relative) step.to += step.from;
  if (!step.property) return;
  Owner& owner = owners[{step.target, step.property}];
  for (int i = 0; i < 4; i++)
    if (step.axes & 1 << i) owner.axis[i] = step.begun;
}

void Write(Step& step, float t) {
  if (!step.write) return;
  const float eased = t >= 1 ? 1 : Eased(step.ease, t);
  const vec4 value = step.offset ? step.from + step.offset(t)
                     : t >= 1    ? step.to
                                 : step.from + (step.to - step.from) * eased;
  if (!step.property) return step.write(value);
  const Owner& owner = owners[{step.target, step.property}];
  vec4 now = step.read();
  bool writes = false;
  for (int i = 0; i < 4; i++) {
    if (!(step.axes & 1 << i) || owner.axis[i] != step.begun) continue;
    now[i] = value[i];
    writes = true;
  }
  if (writes) step.write(now);
}

void Play(TweenRun& run, float position, bool atEnd) {
  const bool mayGoBack = run.isSequence && run.ease != Linear;
  for (size_t i = 0; i < run.steps.size() && !run.over; i++) {
    Step& step = run.steps[i];
    if (step.done || step.IsDropped() || (position < step.start && !atEnd && !step.begun)) continue;
    if (!step.begun) Begin(step);
    const float t = atEnd             ? 1
                    : step.length > 0 ? std::clamp((position - step.start) / step.length, 0.f, 1.f)
                                      : 1;
    if (step.call) {
      step.done = true;
      const auto call = step.call;
      call();
      continue;
    }
    Write(step, run.backwards ? 1 - t : t);
    step.done = t >= 1 && !mayGoBack;
  }
}

void Advance(TweenRun& run) {
  if (!run.unscaled && Time::paused) return;
  run.clock += run.unscaled ? Time::unscaledDelta : Time::delta;
  if (run.clock < run.delay) return;
  const bool gone = !run.steps.empty() &&
                    std::all_of(run.steps.begin(), run.steps.end(),
                                [](const Step& step) {
                                  return step.IsDropped() || (!step.hadTarget && step.call);
                                }) &&
                    std::any_of(run.steps.begin(), run.steps.end(),
                                [](const Step& step) { return step.IsDropped(); });
  if (gone) {
    run.over = true;
    return;
  }
  const float time = run.clock - run.delay;
  const bool atEnd = time >= run.length - 0.00001f;
  const float share = run.length > 0 ? std::clamp(time / run.length, 0.f, 1.f) : 1;
  Play(run, run.isSequence ? std::clamp(Eased(run.ease, share), 0.f, 1.f) * run.length : time,
       atEnd);
  if (!atEnd || run.over) return;
  if (run.repeats != 0) {
    if (run.repeats > 0) run.repeats--;
    run.clock = run.delay + std::max(0.f, time - run.length);
    if (run.backAndForth) run.backwards = !run.backwards;
    for (Step& step : run.steps) step.done = false;  // from the same start values
    return;
  }
  run.over = true;
  for (const auto& call : run.then) call();
}

std::string WhereIs(const TweenRun& run) {
  for (const Step& step : run.steps) {
    if (const auto* object = dynamic_cast<SceneObject*>(step.target.get())) return object->Path();
    if (const auto* component = dynamic_cast<Component*>(step.target.get()))
      return component->Where();
  }
  return "a sequence";
}

void AdvanceAll() {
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

// ------------------------------------------------------------------------------------ tweens
Tween& Tween::Ease(EaseKind ease) {
  if (run_->isSequence)
    run_->ease = ease;
  else
    for (Step& step : run_->steps) step.ease = ease;
  return *this;
}
Tween& Tween::Unscaled() { return run_->unscaled = true, *this; }
Tween& Tween::AtEnd(Callback<> call) { return run_->then.push_back(std::move(call)), *this; }
Tween& Tween::Delay(float seconds) { return run_->delay = seconds, *this; }
Tween& Tween::Repeat(int times, bool backAndForth) {
  run_->repeats = times;
  run_->backAndForth = backAndForth;
  return *this;
}

Tween& Tween::Insert(float at, Tween step) {
  TweenRun& other = *step.run_;
  for (Step& one : other.steps) {
    one.start += at + other.delay;
    run_->steps.push_back(std::move(one));
  }
  run_->lastStart = at;
  const float end = at + other.delay + other.length;
  for (auto& call : other.then) {
    Step last;
    last.start = end;
    last.call = std::move(call);
    run_->steps.push_back(std::move(last));
  }
  run_->length = std::max(run_->length, end);
  other.over = true;
  other.steps.clear();
  return *this;
}
Tween& Tween::Append(Tween step) { return Insert(run_->length, std::move(step)); }
Tween& Tween::Join(Tween step) { return Insert(run_->lastStart, std::move(step)); }
Tween& Tween::Wait(float seconds) { return run_->length += seconds, *this; }
Tween& Tween::AddCall(Callback<> call) {
  Step step;
  step.start = run_->length;
  step.call = std::move(call);
  run_->steps.push_back(std::move(step));
  return *this;
}

bool Tween::IsRunning() const { return run_ && !run_->over; }
void Tween::Stop() {
  if (run_) run_->over = true;
}
void Tween::Complete() {
  if (!IsRunning()) return;
  Play(*run_, run_->length, true);
  run_->over = true;
  for (const auto& call : run_->then) call();
}

Tween Sequence() {
  Tween tween;
  tween.run_ = NewRun();
  tween.run_->isSequence = true;
  return tween;
}

void StopTweens(SceneObject* target) {
  for (const auto& run : runs) {
    for (Step& step : run->steps)
      if (step.hadTarget && step.target == target) step.done = true;
    if (!run->steps.empty() &&
        std::all_of(run->steps.begin(), run->steps.end(), [](const Step& s) { return s.done; }))
      run->over = true;
  }
}

Tween Animate(TweenTarget target, vec4 to, float seconds) {
  Tween tween;
  tween.run_ = NewRun();
  tween.run_->length = seconds;
  Step step;
  step.length = seconds;
  step.target = target.target;
  step.hadTarget = true;
  step.property = target.property;
  step.axes = target.axes;
  step.relative = target.relative;
  step.read = std::move(target.read);
  step.write = std::move(target.write);
  step.to = to;
  tween.run_->steps.push_back(std::move(step));
  return tween;
}

namespace {
TweenTarget Place(SceneObject* o, int axes, bool relative = false) {
  return {o,
          kPlace,
          axes,
          [o] { return vec4(o->LocalPosition(), 0); },
          [o](vec4 v) { o->SetLocalPosition(vec3(v)); },
          relative};
}
}  // namespace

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
  return Animate({o, kPlace, 7, [o] { return vec4(o->Position(), 0); },
                  [o](vec4 v) { o->SetPosition(vec3(v)); }},
                 vec4(world, 0), seconds);
}
Tween ScaleTo(SceneObject* o, vec3 scale, float seconds) {
  return Animate(
      {o, kScale, 7, [o] { return vec4(o->Scale(), 0); }, [o](vec4 v) { o->SetScale(vec3(v)); }},
      vec4(scale, 0), seconds);
}
Tween ScaleTo(SceneObject* o, float scale, float seconds) {
  return ScaleTo(o, vec3(scale), seconds);
}
Tween TurnZTo(SceneObject* o, float degrees, float seconds) {
  return Animate({o, kTurn, 4,
                  [=] {  // -2 reads as 358: from there to 1 would be nearly a whole round
                    const vec3 now = o->LocalEuler();
                    return vec4(now.x, now.y, degrees + std::remainder(now.z - degrees, 360.f), 0);
                  },
                  [o](vec4 v) { o->SetLocalEuler(vec3(v)); }},
                 {0, 0, degrees, 0}, seconds);
}

Tween Punch(SceneObject* o, vec3 strength, float seconds, int vibrato, float elasticity) {
  Tween tween = Animate(Place(o, 7), vec4(0), seconds);
  tween.run_->steps[0].offset = [=](float t) {  // a swing that dies down
    const float swing = std::sin(t * std::numbers::pi_v<float> *
                                 static_cast<float>(std::max(1, vibrato)) * seconds) *
                        (1 - t);
    return vec4(strength * (swing < 0 ? swing * elasticity : swing), 0) * (t >= 1 ? 0.f : 1.f);
  };
  return tween;
}

Tween Shake(SceneObject* o, float seconds, float strength) {
  Tween tween = Animate(Place(o, 7), vec4(0), seconds);
  tween.run_->steps[0].offset = [=](float t) {
    if (t >= 1) return vec4(0);
    const vec2 way = Chance::InCircle() * strength;
    return vec4(way.x, way.y, 0, 0);
  };
  return tween;
}

Tween CountTo(Entity* owner, float from, float to, float seconds, std::function<void(float)> set) {
  Tween tween;
  tween.run_ = NewRun();
  tween.run_->length = seconds;
  Step step;
  step.length = seconds;
  step.target = owner;
  step.hadTarget = owner != nullptr;
  step.write = [set = std::move(set)](vec4 v) { set(v.x); };
  step.from = {from, 0, 0, 0};
  step.to = {to, 0, 0, 0};
  tween.run_->steps.push_back(std::move(step));
  return tween;
}
