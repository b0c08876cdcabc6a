// The game as a running program: its window, the beat of its frames, pause and end.
// Without a display the window is a picture in memory and time runs as fast as the machine can.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/object/Math.h"
#include "engine/play/Pace.h"
#include "engine/play/PlainWindow.h"
#include "engine/play/Strain.h"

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

  void RememberWindow();  // opens as it was left, from now on; once the player's folder is in use

  bool IsInSight() const { return inSight_; }  // false also when no display was found
  void Close();  // nothing is seen or heard any more, and whenOver is called
  bool Frame();  // one picture, and the steps of the game that are due; false: it is over
  void Draw();   // what the world and the interface show now
  bool SavePicture(const std::string& path);  // of the last drawing, as PNG
  // For another window, and back. Answers from outside still come meanwhile.
  std::function<void()> whenLeft, whenBack;
  // What remains to be done. Also in the middle of a frame that never ends: the display has gone,
  // and nothing may be drawn or shown.
  std::function<void()> whenOver;

 private:
  void Step();
  bool IsIdle() const;
  void TakeInput();
  void FollowDisplay();  // its beat, as often as it may have changed
  void KeepWindow() const;
  void WaitForPicture();  // where the display does not make us wait
  void GiveMemoryBack();
  void Rest();  // nobody plays: the game stands still
  void ShowPicture();
  void EndWithoutDisplay();

  std::unique_ptr<gpu::Context> context_;
  std::unique_ptr<Controls> controls_;
  // In the shape of the screen, whatever the window's shape is.
  std::unique_ptr<gpu::Canvas> picture_;
  std::unique_ptr<gpu::Canvas> backdrop_;  // around it
  glm::vec3 lightBeside_{1};
  PlainWindow plain_;
  Pace pace_;
  Strain strain_;
  bool isNew_ = true;
  int scenes_ = 0;
  int display_ = 0;  // where the window was at the last look
  double trimAt_ = 0;
  double begun_ = 0, touched_ = 0;  // the last picture, the last input
  double heard_ = 0;                // the last look for input
  double due_ = 0, looked_ = 0;     // the next picture; the last look at the machine
  bool inSight_ = false, onProcessor_ = false;
  bool synced_ = false;     // showing a picture waits for the display
  bool remembers_ = false;  // how large the window is
};
