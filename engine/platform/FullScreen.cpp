#include "engine/platform/FullScreen.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/Xatom.h>

namespace {

constexpr Uint32 kFullScreen = SDL_WINDOW_FULLSCREEN_DESKTOP;

// Without a window manager SDL takes its own wish for the window's size, from then on.
bool IsManaged(SDL_Window* window) {
  SDL_SysWMinfo info;
  SDL_VERSION(&info.version);
  if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return true;
  Display* display = info.info.x11.display;
  Atom type = 0;
  int format = 0;
  unsigned long count = 0, left = 0;
  unsigned char* manager = nullptr;
  XGetWindowProperty(display, DefaultRootWindow(display),
                     XInternAtom(display, "_NET_SUPPORTING_WM_CHECK", False), 0, 1, False,
                     XA_WINDOW, &type, &format, &count, &left, &manager);
  if (manager) XFree(manager);
  return count > 0;
}

SDL_Rect PlaceOf(SDL_Window* window) {
  SDL_Rect place;
  SDL_GetWindowPosition(window, &place.x, &place.y);
  SDL_GetWindowSize(window, &place.w, &place.h);
  return place;
}

SDL_Rect ScreenAround(SDL_Window* window) {
  SDL_Rect screen{};
  SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(window), &screen);
  return screen;
}

}  // namespace

bool FillsScreen(SDL_Window* window) {
  if ((SDL_GetWindowFlags(window) & kFullScreen) == kFullScreen) return true;
  const SDL_Rect place = PlaceOf(window), screen = ScreenAround(window);
  return !IsManaged(window) && SDL_RectEquals(&place, &screen);
}

void FillScreen(SDL_Window* window, bool fills) {
  static SDL_Rect before{};  // there is one window
  if (IsManaged(window)) {
    SDL_SetWindowFullscreen(window, fills ? kFullScreen : 0);
    return;
  }
  if (fills) before = PlaceOf(window);
  const SDL_Rect place = fills ? ScreenAround(window) : before;
  SDL_SetWindowSize(window, place.w, place.h);
  SDL_SetWindowPosition(window, place.x, place.y);
}
