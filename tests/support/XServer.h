// A display of the test's own, for a real window that gets clicks, loses the focus, or loses its
// display.
#pragma once
#include <sys/types.h>

#include <functional>
#include <memory>
#include <string>

class XServer {
 public:
  XServer();
  ~XServer();
  XServer(const XServer&) = delete;

  // In a process of its own, whose windows open here. Answers how it ended, as waitpid does.
  int Run(const std::function<void()>& play) const;

  void End() const;  // every window is gone
  // What another program does: takes the focus, gives it back, presses and lets go of the button.
  void Focus(bool isOnWindow) const;
  void Button(bool isPressed) const;
  std::shared_ptr<void> TakeKeyboard() const;  // as a screen lock does, while the answer lives
  void DestroyWindow() const;

 private:
  pid_t server_ = 0;
  std::string name_;
};
