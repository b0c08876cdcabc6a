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
  // Where the text cursor is: x, y, width and height in pixels of the window. Input methods open
  // their list of words beside it.
  void ShowCursor(glm::vec4 box);
  // The game pauses without it. False also behind a screen lock, which takes only the keyboard, but
  // not for a desktop's shortcut, which takes it for a moment.
  bool HasFocus() const;
  // Returns at the next event, or after this time. What came with the focus is left for the next
  // Poll: often the click that brought it.
  void WaitForFocus(int milliseconds);
  bool IsClosed() const;     // the player wants to leave, or there is no window any more
  bool IsDestroyed() const;  // by another program: nothing can be drawn
  bool TakeUncovered();      // has some of the window lost its picture since the last call?
  // Called by whoever first reads the event, also in the middle of a frame that compiles shaders.
  void WhenClosed(std::function<void()> act);

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};
