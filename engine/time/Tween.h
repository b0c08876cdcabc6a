// Values on their way:
//
//   MoveTo(object, point, 0.3f).Ease(OutQuartic).Then(this, call);
//   opening_ = Sequence().Append(a).Join(b).Insert(0.9f, c).Wait(0.2f).Call(this, f).Unscaled();
//   opening_.Stop();  // with all its steps and calls
//
// A Tween changes one value, a Sequence plays several on one clock. Both begin by themselves. What
// concerns the clock and the end belongs to the TweenHandle that both are. A step has none of its
// own, so Append(a.Unscaled()) does not compile.
//
// The start value is read when a step begins, the end value is exact. A newer tween takes its
// property over, each axis on its own: the older one writes it no more, but its clock and its end
// call run on. Tweens run on when their target is hidden and end silently when it is destroyed.
#pragma once
#include <functional>
#include <memory>

#include "engine/object/Callback.h"
#include "engine/object/SceneObject.h"
#include "engine/time/Ease.h"

struct TweenRun;
struct TweenStep;

class TweenHandle {
 public:
  TweenHandle& Unscaled();  // real time, also in a pause
  TweenHandle& Delay(float seconds);
  template <class Owner, class Call>
  TweenHandle& Then(Owner&& owner, Call call) {  // at its end, if the owner still lives; several
    return AtEnd({owner, std::move(call)});      // may wait
  }

  bool IsRunning() const;
  void Stop();      // as it is, without the end call
  void Complete();  // at its end now, with the end call

 protected:
  std::shared_ptr<TweenRun> run_;

 private:
  TweenHandle& AtEnd(Callback<> call);
};

class Tween : public TweenHandle {
 public:
  explicit Tween(TweenStep step);
  Tween& Ease(EaseKind ease);  // out quadratic when none is named
  TweenHandle& Loop();         // for ever, from the start
  TweenHandle& PingPong();     // for ever, to and fro

 private:
  friend class Sequence;
};

class Sequence : public TweenHandle {
 public:
  Sequence();
  Sequence& Append(const Tween& step);  // at the present end
  Sequence& Join(const Tween& step);    // with the step before
  Sequence& Insert(float at, const Tween& step);
  Sequence& Wait(float seconds);
  template <class Owner, class Act>
  Sequence& Call(Owner&& owner, Act act) {  // between two steps, if the owner still lives
    return AddCall({owner, std::move(act)});
  }
  Sequence& Ease(EaseKind ease);  // warps its clock

 private:
  Sequence& AddCall(Callback<> call);
};

// All that move, scale, turn or size it, without end calls: a sequence ends with all its steps.
void StopTweens(const SceneObject* target);

// Position, rotation, scale of any object. "By" counts from where it is when it begins.
Tween MoveTo(SceneObject* object, vec3 local, float seconds);
Tween MoveXTo(SceneObject* object, float local, float seconds);
Tween MoveYTo(SceneObject* object, float local, float seconds);
Tween MoveBy(SceneObject* object, vec3 by, float seconds);
Tween MoveWorldTo(SceneObject* object, vec3 world, float seconds);
Tween ScaleTo(SceneObject* object, vec3 scale, float seconds);
Tween ScaleTo(SceneObject* object, float scale, float seconds);
Tween TurnZTo(SceneObject* object, float degrees, float seconds);  // the shorter way
// These end where they began, also when the next one begins before.
Tween Punch(SceneObject* object, vec3 strength, float seconds, int vibrato = 10,
            float elasticity = 1);
Tween PunchScale(SceneObject* object, float strength, float seconds, int vibrato);
Tween Shake(SceneObject* object, float seconds, float strength);  // anew in each frame

// Numbers with a setter never take over: the last writer wins. Ends with its owner (none: never).
Tween CountTo(Entity* owner, float from, float to, float seconds, std::function<void(float)> set);

// For other properties (colour, width, alpha): what is written, and how. Axes: which of the four
// count.
struct TweenTarget {
  Entity* target;
  int property;  // tweens of the same target and property take each other over
  int axes;      // bits 1, 2, 4, 8
  std::function<vec4()> read;
  std::function<void(vec4)> write;
  bool relative = false;
};
enum TweenProperty { kPlace = 1, kScale, kTurn, kSize, kColor, kAlpha, kFill };
Tween Animate(TweenTarget target, vec4 to, float seconds);
