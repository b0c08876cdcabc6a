// When the rules take their steps, whatever beat the display has. They always take whole ones of
// 1/55 s; a picture shows the moment that its own time has come to, between the last two.
#pragma once

class Pace {
 public:
  void Next(double now);  // before every picture; seconds of any clock
  // Whether another step is due before it, while the game runs so many times as fast. A step may
  // change that: a fight that stops has fewer to come.
  bool TakeStep(double speed = 1);
  float Between() const;   // what it shows. 0: as before the last step, 1: as after it
  void Begin(double now);  // after a rest: nothing of it is made up for
  // Between two pictures. A card shows one at every refresh; who draws on the processor leaves out
  // some of a quick display's, but evenly.
  void Follow(double refreshRate, bool onProcessor);
  double Interval() const { return interval_; }

 private:
  double interval_ = 1 / 60.;
  double shown_ = -1;    // the time that pictures have come to
  double stepped_ = -1;  // ... and the rules
  double step_ = 1;      // how long the last one took
};
