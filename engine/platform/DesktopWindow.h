// What SDL lacks for a window on an X11 desktop: full screen without a window manager, and what
// other programs do to the window.
#pragma once
#include <sys/types.h>

#include <string>

struct SDL_SysWMmsg;
struct SDL_Window;

// Called before the program's first window, even a message box. Also lets the machine sleep and
// keep its desktop's effects while the game is open: SDL forbids both.
void IntroduceProgram(const std::string& name);

// Full screen, also where no window manager resizes the window.
bool FillsScreen(SDL_Window* window);
void FillScreen(SDL_Window* window, bool fills);

// SDL still lists a monitor that was switched off.
bool IsMonitorOn(SDL_Window* window, int display);

enum class DesktopNews { Other, KeyboardIsTaken, KeyboardIsBack, IsDestroyed };
DesktopNews ReadNews(SDL_Window* window, const SDL_SysWMmsg& message);

// Brings another process's window to the front and gives it the focus. False: it has none here.
bool RaiseWindowOf(pid_t process);
