/*
 * Talks to the X server directly for what goes beyond SDL's own calls. Much of it turns on whether
 * a window manager runs, which HasManager reads from a property of the root window: with one,
 * requests go through it or through SDL; without one, the code resizes, raises and focuses windows
 * itself. Code that starts from an SDL window borrows SDL's connection, while RaiseWindowOf opens
 * its own and so needs no SDL window.
 */
#include "engine/platform/DesktopWindow.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/Xatom.h>

#include <vector>

namespace {

constexpr Uint32 kFullScreen = SDL_WINDOW_FULLSCREEN_DESKTOP;

// Of 32 bits each, as X calls them.
std::vector<unsigned long> Property(Display* display, Window window, const char* name, Atom type) {
  // A property that is missing or has another type comes back without items, so callers see an
  // empty list. Xlib hands over items of format 32 as longs even where a long has 64 bits, hence
  // the element type.
  Atom found = 0;
  int format = 0;
  unsigned long count = 0, left = 0;
  unsigned char* data = nullptr;
  XGetWindowProperty(display, window, XInternAtom(display, name, False), 0, 10000, False, type,
                     &found, &format, &count, &left, &data);
  std::vector<unsigned long> values;
  if (data && format == 32)
    values.assign(reinterpret_cast<unsigned long*>(data),
                  reinterpret_cast<unsigned long*>(data) + count);
  if (data) XFree(data);
  return values;
}

bool HasManager(Display* display) {
  return !Property(display, DefaultRootWindow(display), "_NET_SUPPORTING_WM_CHECK", XA_WINDOW)
              .empty();
}

// Without a window manager SDL takes its own wish for the window's size, from then on.
bool IsManaged(SDL_Window* window) {
  SDL_SysWMinfo info;
  // SDL checks this version before it fills in the structure, so it has to be set first.
  SDL_VERSION(&info.version);
  if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return true;
  return HasManager(info.info.x11.display);
}

// Those that are on the screen or minimised; a game that ends has hidden its own.
std::vector<Window> AllWindows(Display* display) {
  // Managers usually put each program's window inside a frame, so the children of the root would
  // be frames. The manager's own list names the windows themselves.
  const Window root = DefaultRootWindow(display);
  if (HasManager(display)) return Property(display, root, "_NET_CLIENT_LIST", XA_WINDOW);
  Window none = 0, *all = nullptr;
  unsigned count = 0;
  std::vector<Window> shown;
  if (!XQueryTree(display, root, &none, &none, &all, &count)) return shown;
  for (unsigned i = 0; i < count; i++)
    if (XWindowAttributes looks;
        XGetWindowAttributes(display, all[i], &looks) && looks.map_state == IsViewable)
      shown.push_back(all[i]);
  if (all) XFree(all);
  return shown;
}

void Raise(Display* display, Window window) {
  // X answers with an error when the focus goes to a window that isn't viewable; AllWindows has
  // passed over those in this case.
  if (!HasManager(display)) {
    XRaiseWindow(display, window);
    XSetInputFocus(display, window, RevertToParent, CurrentTime);
    return;
  }
  constexpr long kByThePlayer = 2;  // programs must not take the focus from each other
  XEvent wish{};
  wish.xclient.type = ClientMessage;
  wish.xclient.window = window;
  wish.xclient.message_type = XInternAtom(display, "_NET_ACTIVE_WINDOW", False);
  wish.xclient.format = 32;
  wish.xclient.data.l[0] = kByThePlayer;
  XSendEvent(display, DefaultRootWindow(display), False,
             SubstructureNotifyMask | SubstructureRedirectMask, &wish);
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

void IntroduceProgram(const std::string& name) {
  SDL_SetHint(SDL_HINT_APP_NAME, name.c_str());
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
}

bool FillsScreen(SDL_Window* window) {
  // This kind of full screen has more than one bit and shares one with the exclusive kind, so the
  // whole mask is compared.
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
  // Read before the resize, which overwrites it: a window of 1280 by 720 at 100, 50 goes back to
  // just that.
  if (fills) before = PlaceOf(window);
  const SDL_Rect place = fills ? ScreenAround(window) : before;
  SDL_SetWindowSize(window, place.w, place.h);
  SDL_SetWindowPosition(window, place.x, place.y);
}

// The desktop is as large as all its monitors together.
bool IsMonitorOn(SDL_Window* window, int display) {
  SDL_Rect monitor;
  if (SDL_GetDisplayBounds(display, &monitor) != 0) return false;
  SDL_SysWMinfo info;
  SDL_VERSION(&info.version);
  if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return true;
  XWindowAttributes desktop;
  Display* server = info.info.x11.display;
  if (!XGetWindowAttributes(server, DefaultRootWindow(server), &desktop)) return true;
  // On a desktop 1920 wide, a monitor listed at x = 1920 lies wholly outside: 1920 < 1920 is
  // false.
  return monitor.x < desktop.width && monitor.y < desktop.height;
}

DesktopNews ReadNews(SDL_Window* window, const SDL_SysWMmsg& message) {
  SDL_SysWMinfo own;
  SDL_VERSION(&own.version);
  if (message.subsystem != SDL_SYSWM_X11 || !SDL_GetWindowWMInfo(window, &own))
    return DesktopNews::Other;
  const XEvent& event = message.msg.x11.event;
  if (event.xany.window != own.info.x11.window) return DesktopNews::Other;
  if (event.type == DestroyNotify) return DesktopNews::IsDestroyed;
  if (event.type != FocusIn && event.type != FocusOut) return DesktopNews::Other;
  if (event.xfocus.detail == NotifyPointer) return DesktopNews::Other;  // it had no focus to lose
  const int mode = event.xfocus.mode;
  if (event.type == FocusOut && mode == NotifyGrab) return DesktopNews::KeyboardIsTaken;
  // The focus can move here while another program still holds a grab. The keys then go on to that
  // program, so this isn't their return.
  if (event.type == FocusIn && mode != NotifyWhileGrabbed) return DesktopNews::KeyboardIsBack;
  return DesktopNews::Other;
}

bool RaiseWindowOf(pid_t process) {
  Display* display = XOpenDisplay(nullptr);
  if (!display) return false;
  // Xlib's default handler would end the program. This one replaces it for the whole process, and
  // stays after the call.
  XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });  // a window may go at any moment
  bool found = false;
  for (const Window window : AllWindows(display)) {
    const auto owner = Property(display, window, "_NET_WM_PID", XA_CARDINAL);
    if (owner.empty() || owner[0] != static_cast<unsigned long>(process)) continue;
    Raise(display, window);
    found = true;
  }
  // Closing also sends the requests that still wait in Xlib's buffer.
  XCloseDisplay(display);
  return found;
}
