// What the player does to the window: mouse and touch, keys, gamepad, focus, the wish to leave.
#pragma once
#include <functional>
#include <glm/vec4.hpp>
#include <memory>
#include <string>
#include <vector>

struct SDL_Window;

// Letters and digits are their own character, in lower case.
enum class Key : int {
  None = 0,
  Backspace = 8,
  Tab = 9,
  Enter = 13,
  Escape = 27,
  Space = 32,
  Delete = 127,
  Left = 256,
  Right,
  Up,
  Down,
  Home,
  End,
  SelectAll  // Ctrl+A
};

struct InputEvent {
  enum Kind {
    PointerDown,
    PointerMove,
    PointerUp,
    Wheel,
    KeyDown,
    KeyUp,
    Text,
    Composed,  // what an input method will type, as far as it is known
    Stick
  } kind;
  // Pointer: pixels of the picture from its upper left. Wheel: notches. Stick: -1 to 1, right and
  // up.
  float x = 0, y = 0;
  int finger = 0;  // 0: the first that is down; the mouse counts as one
  Key key = Key::None;
  bool shift = false;
  std::string text;  // typed: UTF-8
  int cursor = 0;    // in what is composed: characters before it
};

class Controls {
 public:
  explicit Controls(SDL_Window* window);
  ~Controls();
  Controls(const Controls&) = delete;

  std::vector<InputEvent> Poll();  // what happened since the last call
  void TakeText(bool wanted);      // typing arrives as Text, also from input methods
  // Those open beside the cursor: its upper left corner and size in pixels of the window.
  void ShowCursor(glm::vec4 box);
  // The game pauses without it. A screen lock takes the keyboard and leaves the focus where it is:
  // that counts, unlike a desktop's shortcut, which holds the keyboard for a moment.
  bool HasFocus() const;
  // For at most so long. What came along with the focus is left for the next Poll: often the
  // click that brought it.
  void WaitForFocus(int milliseconds);
  bool IsClosed() const;     // the player wants to leave, or there is no window any more
  bool IsDestroyed() const;  // by another program: nothing can be drawn
  bool TakeUncovered();      // has some of the window lost its picture since the last call?
  // At once, or as soon as anybody looks for events. Frames do while they compile their shaders.
  void WhenClosed(std::function<void()> act);

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};
