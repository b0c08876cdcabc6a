// The time of the running frame. Game time stands still in a pause; unscaled time does not.
#pragma once
#include <algorithm>

struct Time {
 private:
  static inline float scale_ = 1, wanted_ = 1;
  static inline int pauses_ = 0;
  static void Apply() { scale_ = pauses_ > 0 ? 0 : wanted_; }

 public:
  // Whoever stops the game keeps one until he lets it go on. Time stands still as long as there is
  // any, and then runs as fast as SetScale said last, also if that was meanwhile.
  class Pause {
   public:
    Pause() { pauses_++, Apply(); }
    ~Pause() { pauses_--, Apply(); }
    Pause(const Pause&) = delete;
    Pause& operator=(const Pause&) = delete;
  };
  static void SetScale(float wanted) { wanted_ = wanted, Apply(); }
  static inline const float& scale = scale_;  // 0 in a pause. A new one counts from the next frame

  static inline float delta = 0;          // seconds of game time in this frame
  static inline float unscaledDelta = 0;  // seconds of real time in this frame, at most 0.1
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
