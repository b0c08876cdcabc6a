#include "tests/support/XServer.h"

#include <SDL.h>
#include <X11/Xlib.h>
#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <stdexcept>

namespace {
// The only window of the display, as another program sees it.
struct Visitor {
  explicit Visitor(const std::string& name) : display(XOpenDisplay(name.c_str())) {
    Window root = DefaultRootWindow(display), parent = 0, *all = nullptr;
    unsigned count = 0;
    XQueryTree(display, root, &root, &parent, &all, &count);
    for (unsigned i = 0; i < count; i++) {
      XWindowAttributes looks;
      XGetWindowAttributes(display, all[i], &looks);
      if (looks.map_state == IsViewable) window = all[i];
    }
    XFree(all);
  }
  ~Visitor() { XCloseDisplay(display); }
  Display* display;
  Window window = 0;
};
}  // namespace

XServer::XServer() {
  int told[2];
  if (pipe(told) != 0) throw std::runtime_error("no pipe");
  const std::string to = std::to_string(told[1]);
  server_ = fork();
  if (server_ == 0) {
    dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);
    execlp("Xvfb", "Xvfb", "-displayfd", to.c_str(), "-screen", "0", "720x1280x24", "-nolisten",
           "tcp", nullptr);
    _exit(127);
  }
  close(told[1]);
  name_ = ":";
  for (char letter; read(told[0], &letter, 1) == 1 && letter != '\n';) name_ += letter;
  close(told[0]);
  if (name_ == ":") throw std::runtime_error("Xvfb does not start: tools/setup installs it");
}

XServer::~XServer() {
  End();
  waitpid(server_, nullptr, 0);
}

void XServer::End() const { kill(server_, SIGTERM); }

int XServer::Run(const std::function<void()>& play) const {
  const pid_t player = fork();
  if (player == 0) {
    while (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    setenv("DISPLAY", name_.c_str(), 1);
    setenv("SDL_VIDEODRIVER", "x11", 1);
    [&]() noexcept { play(); }();  // else the test runner would go on with the next tests in here
    _exit(0);
  }
  int status = 0;
  waitpid(player, &status, 0);
  return status;
}

void XServer::Focus(bool isOnWindow) const {
  const Visitor visitor(name_);
  XSetInputFocus(visitor.display, isOnWindow ? visitor.window : None, RevertToNone, CurrentTime);
}

void XServer::Button(bool isPressed) const {
  const Visitor visitor(name_);
  XEvent event{};
  event.xbutton.type = isPressed ? ButtonPress : ButtonRelease;
  event.xbutton.window = visitor.window;
  event.xbutton.root = DefaultRootWindow(visitor.display);
  event.xbutton.same_screen = True;
  event.xbutton.button = Button1;
  event.xbutton.x = event.xbutton.y = 100;
  XSendEvent(visitor.display, visitor.window, True, isPressed ? ButtonPressMask : ButtonReleaseMask,
             &event);
}

std::shared_ptr<void> XServer::TakeKeyboard() const {
  auto visitor = std::make_shared<Visitor>(name_);
  Display* display = visitor->display;
  XGrabKeyboard(display, DefaultRootWindow(display), False, GrabModeAsync, GrabModeAsync,
                CurrentTime);
  return visitor;
}

void XServer::DestroyWindow() const {
  const Visitor visitor(name_);
  XDestroyWindow(visitor.display, visitor.window);
}
