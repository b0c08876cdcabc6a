// Values on their way: MoveTo(object, point, 0.3f).Ease(OutQuartic).Unscaled().Then(this, call);
//   Sequence().Append(a).Join(b).Insert(0.9f, c).Wait(0.2f).Call(this, f);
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

class Tween {
 public:
  Tween& Ease(EaseKind ease);  // out quadratic when none is named; of a sequence: warps its clock
  Tween& Unscaled();           // real time, also in a pause
  template <class Owner, class Call>
  Tween& Then(Owner&& owner, Call call) {  // at its end, if the owner still lives; several may wait
    return AtEnd({owner, std::move(call)});
  }
  Tween& Delay(float seconds);
  Tween& Repeat(int times, bool backAndForth = false);  // -1 for ever

  // Sequences
  Tween& Append(Tween step);  // at the present end
  Tween& Join(Tween step);    // with the step before
  Tween& Insert(float at, Tween step);
  Tween& Wait(float seconds);
  template <class Owner, class Act>
  Tween& Call(Owner&& owner, Act act) {  // between two steps, if the owner still lives
    return AddCall({owner, std::move(act)});
  }

  bool IsRunning() const;
  void Stop();      // as it is, without the end call
  void Complete();  // at its end now, with the end call

 private:
  friend Tween Animate(struct TweenTarget, vec4, float);
  friend Tween Sequence();
  friend Tween CountTo(Entity*, float, float, float, std::function<void(float)>);
  friend Tween Punch(SceneObject*, vec3, float, int, float);
  friend Tween Shake(SceneObject*, float, float);
  Tween& AtEnd(Callback<> call);
  Tween& AddCall(Callback<> call);
  std::shared_ptr<TweenRun> run_;
};

Tween Sequence();
void StopTweens(SceneObject* target);  // all that write to it, without end calls

// Position, rotation, scale of any object. "By" counts from where it is when it begins.
Tween MoveTo(SceneObject* object, vec3 local, float seconds);
Tween MoveXTo(SceneObject* object, float local, float seconds);
Tween MoveYTo(SceneObject* object, float local, float seconds);
Tween MoveBy(SceneObject* object, vec3 by, float seconds);
Tween MoveWorldTo(SceneObject* object, vec3 world, float seconds);
Tween ScaleTo(SceneObject* object, vec3 scale, float seconds);
Tween ScaleTo(SceneObject* object, float scale, float seconds);
Tween TurnZTo(SceneObject* object, float degrees, float seconds);  // the shorter way
Tween Punch(SceneObject* object, vec3 strength, float seconds, int vibrato = 10,
            float elasticity = 1);                                // back at its place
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
