// When the rules take their steps, whatever beat the display has. They always take whole ones of
// 1/55 s; a picture shows the moment that its own time has come to, between the last two.
#pragma once

class Pace {
 public:
  struct Turn {
    int steps;      // due now
    float between;  // 0: as before the last step, 1: as after it
  };
  // Before every picture; seconds of any clock. The game runs so many times as fast.
  Turn Next(double now, double speed = 1);
  void Begin(double now);  // after a rest: nothing of it is made up for
  // Between two pictures. A card shows one at every refresh; who draws on the processor leaves out
  // some of a quick display's, but evenly.
  void Follow(double refreshRate, bool onProcessor);
  double Interval() const { return interval_; }

 private:
  double interval_ = 1 / 60.;
  double shown_ = -1;    // the time that pictures have come to
  double stepped_ = -1;  // ... and the rules
};
