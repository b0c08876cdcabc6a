// What a build with the developer switch writes over every screen: pictures a second, and memory.
#pragma once
#include <chrono>

#include "engine/ui/Graphic.h"

class Text;

// Counts the pictures that are really drawn.
class Fps_Display : public Graphic {
 public:
  bool bOpenFPSDisplay = true;
  Ref<Text> label;
  FIELDS(bOpenFPSDisplay, label)

  float m_FPS = 0;
  void Draw(Painter& painter, const Place& place, vec2 size, const Context& context) override;

 private:
  using Clock = std::chrono::steady_clock;
  Clock::time_point m_LastUpdateShowTime = Clock::now();
  int m_FrameUpdate = 0;
};

class Ram_Display : public Component {
 public:
  float UpdateTime = 1;  // seconds
  Ref<Text> label;
  FIELDS(UpdateTime, label)

  void Started() override { Sample(); }

 private:
  void Sample();
};
