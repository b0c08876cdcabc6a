// Timers that answer a question. They run on game time, so a pause holds them all.
//
//   if (!_is_can_attack && IsDue(_attack_cd, _attack_rate)) _is_can_attack = true;
//   if (CountDown(_sound_time)) Groan();
//
// Ask once a frame; in a physics step say so: IsDue(timer, end, Time::kStep). What happens once
// is a CallLater, what happens in turn a Routine.
#pragma once
#include <algorithm>

#include "engine/time/Time.h"

// Counts up; true when it reaches its end, and starts anew.
inline bool IsDue(float& timer, float end, float step = Time::delta) {
  timer += step;
  if (timer < end) return false;
  timer = 0;
  return true;
}

// Counts the seconds down that are left; true when there are none.
inline bool CountDown(float& left, float step = Time::delta) {
  left = std::max(left - step, 0.f);
  return left == 0;
}
