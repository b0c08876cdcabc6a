// Fixed time step: the rules always advance by 1/55 s, at any frame rate. Pace tells how many steps
// are due before a frame is drawn, and how far between the last two steps that frame is.
//
//   for (pace.Next(now); pace.TakeStep();) Between::BeforeStep(), World::Step();
//   const Between between(pace.Between());  // while it lives, draw the frame
#pragma once

class Pace {
 public:
  // Before every frame; seconds of any clock. So many are made up for at once: a slower machine
  // plays slower.
  void Next(double now, double most = 6 / 55.);
  // Whether another step is due before this frame. `speed`: how many times as fast the game runs;
  // a step may change it.
  bool TakeStep(double speed = 1);
  float Between() const;   // what the frame shows. 0: as before the last step, 1: as after it
  void Begin(double now);  // after a pause of the program: its steps are not made up for
  // Sets the frame rate: every refresh of the display; without a graphics card every second or
  // third one of a fast display.
  void Follow(double refreshRate, bool onProcessor);
  double Interval() const { return interval_; }

 private:
  double interval_ = 1 / 60.;
  double shown_ = -1;    // the time that frames have come to
  double stepped_ = -1;  // ... and the rules
  double step_ = 1;      // how long the last one took
};
