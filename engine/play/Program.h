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

  static bool HasDisplay();                    // to open a window on; it may still refuse
  bool IsInSight() const { return inSight_; }  // false also when no display was found
  void Close();                                // nothing is heard any more, and whenOver is called
  void Hide();   // in there, once all is saved: another program may hang the display
  bool Frame();  // one picture, and the steps of the game that are due; false: it is over
  void Draw();   // what the world and the interface show now
  bool SavePicture(const std::string& path);  // of the last drawing, as PNG
  // Without the player's touch only a battle gets all its pictures, and only it keeps the machine
  // awake. Loading goes on behind another window.
  enum class Activity { Loading, Battle, Waiting };
  std::function<Activity()> activity = [] { return Activity::Battle; };
  // For another window, and back. Answers from outside still come meanwhile.
  std::function<void()> whenLeft, whenBack;
  // What remains to be done. Also in the middle of a frame that never ends: the display has gone,
  // and nothing may be drawn or shown.
  std::function<void()> whenOver;

 private:
  void Step();
  void PlayOn();
  void DrawInTime();
  bool IsIdle() const;
  void FollowFocus();
  void TakeInput();
  void FollowDisplay();  // its beat, as often as it may have changed
  void FindWindow();
  void KeepWindow() const;
  void WaitForPicture();  // where the display does not make us wait
  void GiveMemoryBack();
  void Rest();  // for a moment: the game stands still behind another window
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
  glm::ivec2 size_{0}, corner_{0};
  double trimAt_ = 0;
  double begun_ = 0, touched_ = 0;  // the last picture; the last input or moment of a battle
  double heard_ = 0;                // the last look for input
  double work_ = 0;                 // seconds of all cores for the last picture at rest
  double due_ = 0, looked_ = 0;     // the next picture; the last look at the machine
  bool inSight_ = false, onProcessor_ = false;
  bool synced_ = false;     // showing a picture waits for the display
  bool remembers_ = false;  // where the window is, and how large
  bool isAway_ = false;     // another window has the focus
};
