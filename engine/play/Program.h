// The game as a running program: its window, the beat of its frames, pause and end.
// Without a display the window is a picture in memory and time runs as fast as the machine can.
#pragma once
#include <chrono>
#include <memory>
#include <string>

#include "engine/object/Math.h"

class Controls;
namespace gpu {
class Canvas;
class Context;
}  // namespace gpu

class Program {
 public:
  enum class Sight { Window, Memory };
  Program(const std::string& title, Sight sight);
  ~Program();

  static void TellPlayer(const std::string& text);  // in a window that waits for its OK

  bool IsInSight() const { return inSight_; }  // false also when no display was found
  bool Frame();                                // one frame of the game; false: it is over
  void Draw();                                 // what the world and the interface show now
  bool SavePicture(const std::string& path);   // of the last drawing, as PNG

 private:
  void TakeInput();
  float WaitForFrame();  // until its time has come; seconds since the last
  void Rest();           // nobody plays: the game stands still
  void ShowPicture();

  std::unique_ptr<gpu::Context> context_;
  std::unique_ptr<Controls> controls_;
  std::unique_ptr<gpu::Canvas>
      picture_;  // in the shape of the screen, whatever the window's shape is
  std::chrono::steady_clock::time_point last_, due_;
  bool inSight_ = false;
};
