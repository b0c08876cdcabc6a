// Light runs over a button, the button pulses, and after a second again: something is to be had.
#pragma once
#include "engine/object/Component.h"

class LightSweep : public Component {
 public:
  float from = 0.5f;   // where the light sets out; it leaves the button at -0.6
  float pulse = 1.1f;  // the button's size after each run
  FIELDS(from, pulse)

  void Run();  // on, if it runs already
  void Stop();

 private:
  Routine Sweep();
};
