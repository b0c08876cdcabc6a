// The window among others: what it takes to fill the screen, and what other programs do to it that
// SDL does not tell.
#pragma once
#include <sys/types.h>

#include <string>

struct SDL_SysWMmsg;
struct SDL_Window;

// Before the first window of the program, a message's too: its name, and that the machine may sleep
// and keep its desktop's effects while one is open.
void IntroduceProgram(const std::string& name);

// Where no window manager resizes it, the game does so itself.
bool FillsScreen(SDL_Window* window);
void FillScreen(SDL_Window* window, bool fills);

// SDL also counts a monitor that has gone dark since.
bool IsLit(SDL_Window* window, int display);

enum class DesktopNews { Other, KeyboardIsTaken, KeyboardIsBack, IsDestroyed };
DesktopNews ReadNews(SDL_Window* window, const SDL_SysWMmsg& message);

// Of another process, in front of all others and with the focus. False: it shows none here.
bool RaiseWindowOf(pid_t process);
