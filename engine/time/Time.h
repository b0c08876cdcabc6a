// The time of the running frame. Game time stands still at scale 0; unscaled time does not.
#pragma once
#include <algorithm>

struct Time {
  static inline float delta = 0;          // seconds of game time in this frame
  static inline float unscaledDelta = 0;  // seconds of real time in this frame, at most 0.1
  static inline float scale = 1;          // a new one counts from the next frame
  static inline double now = 0;           // game time since the start
  static inline double unscaledNow = 0;
  static inline int frame = 0;
  static constexpr float kStep = 0.02f;        // one physics step
  static constexpr float kFrame = 1.f / 55.f;  // one step of the rules
  static inline bool paused = false;           // the frame began at scale 0

  // A game that runs faster takes more steps, not longer ones: whoever waits, shoots or moves once
  // a step would fall behind.
  static float Speed() { return std::max(scale, 1.f); }
};
