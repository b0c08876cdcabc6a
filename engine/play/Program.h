// The main loop: window, frame rate, focus and exit.
// Without a display the window is a picture in memory and time runs as fast as the machine can.
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <tuple>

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

  // Restores the window's place and size, and saves them from now on. Needs UsePlayersFolder.
  void RememberWindow();

  static bool HasDisplay();                    // opening a window may fail all the same
  bool IsInSight() const { return inSight_; }  // false: no window, asked for or not
  void Close();                                // ends the sound and calls whenOver
  void Hide();   // the window. Save first: this may hang with the display
  bool Frame();  // runs the game's steps that are due and draws them; false: the game ends
  void Draw();   // into a picture in memory
  bool SavePicture(const std::string& path);  // of the last drawing, as PNG
  // What the game does. Only a battle is drawn at the full frame rate without any input, and keeps
  // the machine awake. Only loading goes on while another window has the focus.
  enum class Activity { Loading, Battle, Waiting };
  std::function<Activity()> activity = [] { return Activity::Battle; };
  // The window has lost the focus, or has it again. Answers (Answers.h) still come meanwhile.
  std::function<void()> whenLeft, whenBack;
  // Saves and ends the program. When the display is lost it is called in the middle of a frame,
  // which never ends: nothing may be drawn then.
  std::function<void()> whenOver;

 private:
  void Step();
  void PlayOn();
  void DrawInTime();
  bool IsIdle() const;
  void FollowFocus();
  void TakeInput();
  void FollowDisplay();  // its refresh rate, now and then
  void FindWindow();
  void KeepWindow() const;
  void WaitForPicture();  // until the next is due, where there is no vsync
  void GiveMemoryBack();
  void Rest();  // a moment of the pause behind another window
  void ShowPicture();
  void EndWithoutDisplay();

  std::unique_ptr<gpu::Context> context_;
  std::unique_ptr<Controls> controls_;
  // In the shape of the screen, whatever the window's shape is.
  std::unique_ptr<gpu::Canvas> picture_;
  std::unique_ptr<gpu::Canvas> backdrop_;  // around it
  std::tuple<glm::ivec2, glm::ivec4, glm::vec3> backdropFor_;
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
  bool synced_ = false;     // vsync: showing a picture waits for the display
  bool remembers_ = false;  // where the window is, and how large
  bool isAway_ = false;     // another window has the focus
};
