/*
 * Turns SDL's events for one window into the game's own input events and keeps track of focus,
 * size and closing. `Poll` drains SDL's queue through `Parts::Take`, which sends each event to the
 * function for its kind; these append to one list and so keep the order. Beside that, `Hear`
 * watches events as SDL receives them, so closing and desktop news do not wait for the next
 * `Poll`. Mouse and fingers share one numbering, and positions leave here in pixels of the
 * picture.
 */
#include "engine/platform/Controls.h"

#include <SDL.h>

#include <algorithm>
#include <map>
#include <optional>
#include <utility>

#include "engine/platform/DesktopWindow.h"

namespace {
// Special entries in `fingers`: the mouse takes a place like a finger, and a lifted one leaves its
// place free.
constexpr SDL_FingerID kMouse = -2, kLifted = -1;
constexpr Uint32 kLongGrab = 500;   // ms
constexpr float stickRest = 0.15f;  // of its way: a gamepad's stick is never quite still

// Where letters are not Latin ones, they are told by their places.
bool IsWithControl(const SDL_Keysym& key, SDL_Keycode letter, SDL_Scancode place) {
  // On a Russian keyboard the key at V has a Cyrillic letter, above 127, so its place decides. A
  // Latin layout that has V elsewhere goes by the letter.
  const bool isIt = key.sym == letter || (key.sym >= 128 && key.scancode == place);
  return isIt && (key.mod & KMOD_CTRL) != 0;
}

bool IsPaste(const SDL_Keysym& key) {
  return IsWithControl(key, SDLK_v, SDL_SCANCODE_V) ||
         (key.sym == SDLK_INSERT && (key.mod & KMOD_SHIFT) != 0);
}

// As long as they are held, in a text.
bool Repeats(const SDL_Keysym& key) {
  constexpr SDL_Keycode kKeys[] = {SDLK_BACKSPACE, SDLK_DELETE, SDLK_LEFT, SDLK_RIGHT};
  return SDL_IsTextInputActive() && std::ranges::find(kKeys, key.sym) != std::end(kKeys);
}

// W, A, S and D are told by their places: French and Russian keyboards have other letters there.
Key KeyOf(const SDL_Keysym& key) {
  // These come before the codes: the key at the place of W has a Z on a French keyboard, yet gives
  // 'w'. Typed text is not affected, as it comes in text events.
  if (key.scancode == SDL_SCANCODE_W) return Key('w');
  if (key.scancode == SDL_SCANCODE_A) return Key('a');
  if (key.scancode == SDL_SCANCODE_S) return Key('s');
  if (key.scancode == SDL_SCANCODE_D) return Key('d');
  const SDL_Keycode code = key.sym;
  switch (code) {
    case SDLK_LEFT:
      return Key::Left;
    case SDLK_RIGHT:
      return Key::Right;
    case SDLK_UP:
      return Key::Up;
    case SDLK_DOWN:
      return Key::Down;
    case SDLK_HOME:
      return Key::Home;
    case SDLK_END:
      return Key::End;
    case SDLK_KP_ENTER:
      return Key::Enter;
    case SDLK_AC_BACK:
      return Key::Escape;
    default:
      // Codes from 1 to 127 pass unchanged, letters and Return among them. Others become None,
      // which `PushKey` drops.
      return code > 0 && code < 128 ? static_cast<Key>(code) : Key::None;
  }
}

Key KeyOf(Uint8 button) {
  switch (button) {
    case SDL_CONTROLLER_BUTTON_A:
      return Key::Enter;
    case SDL_CONTROLLER_BUTTON_B:
    case SDL_CONTROLLER_BUTTON_BACK:
    case SDL_CONTROLLER_BUTTON_START:
      return Key::Escape;
    case SDL_CONTROLLER_BUTTON_DPAD_LEFT:
      return Key::Left;
    case SDL_CONTROLLER_BUTTON_DPAD_RIGHT:
      return Key::Right;
    case SDL_CONTROLLER_BUTTON_DPAD_UP:
      return Key::Up;
    case SDL_CONTROLLER_BUTTON_DPAD_DOWN:
      return Key::Down;
    default:
      return Key::None;
  }
}
}  // namespace

struct Controls::Parts {
  SDL_Window* window = nullptr;
  std::map<SDL_JoystickID, SDL_GameController*> pads;
  // The index is the number that the game sees, so entries are never erased, just marked as
  // lifted.
  std::vector<SDL_FingerID> fingers;  // by our number
  float stickX = 0, stickY = 0;
  bool focus = true, closed = false, destroyed = false, uncovered = false;
  std::optional<Uint32> takenAt;  // since when another program holds the keyboard
  bool isLocked = false;          // ... for long
  // SDL heard of no end of that press, so it keeps the next one to itself.
  bool isLetGoElsewhere = false;
  int width = 0, height = 0;  // of the picture, in pixels
  std::vector<InputEvent> cameBack;
  SDL_Rect cursor{};  // of what is typed
  std::function<void()> whenClosed;

  // There is no quit when the program has another window, however hidden.
  static int Hear(void* data, SDL_Event* event) {
    // SDL calls this as an event is added, before `Poll` gets to it. The desktop's message is read
    // first, so that a destroyed window counts as closed in the same call.
    auto& parts = *static_cast<Parts*>(data);
    if (event->type == SDL_SYSWMEVENT) parts.HearDesktop(*event->syswm.msg);
    const bool closes =
        event->type == SDL_QUIT || parts.destroyed ||
        (event->type == SDL_WINDOWEVENT && event->window.event == SDL_WINDOWEVENT_CLOSE);
    // Several events may tell of one closing; the exchange lets `whenClosed` run for the first
    // alone.
    if (closes && !std::exchange(parts.closed, true) && parts.whenClosed) parts.whenClosed();
    return 0;
  }

  void HearDesktop(const SDL_SysWMmsg& message) {
    const DesktopNews news = ReadNews(window, message);
    if (news == DesktopNews::IsDestroyed) destroyed = true;
    if (news == DesktopNews::KeyboardIsTaken) takenAt = SDL_GetTicks();
    if (news == DesktopNews::KeyboardIsBack) takenAt.reset();
  }

  float Density() const {
    int units = 0;
    SDL_GetWindowSize(window, &units, nullptr);
    // Pixels for each unit of the window: a picture 1600 wide in a window of 800 gives 2. SDL
    // tells the mouse's place in units, so it is multiplied by this.
    return units > 0 ? static_cast<float>(width) / static_cast<float>(units) : 1;
  }

  void Measure() { SDL_GL_GetDrawableSize(window, &width, &height); }

  bool IsTouched() const { return !fingers.empty() && fingers[0] != kLifted; }

  // A known finger keeps its number, a new one takes the first free place or else the end. After A
  // and B have 0 and 1 and A is lifted, C becomes 0 while B stays 1.
  int Finger(SDL_FingerID id) {
    auto found = std::find(fingers.begin(), fingers.end(), id);
    if (found == fingers.end())
      found = std::find(fingers.begin(), fingers.end(), kLifted);  // its place is free
    if (found == fingers.end()) found = fingers.insert(fingers.end(), id);
    *found = id;
    return static_cast<int>(found - fingers.begin());
  }

  void Lift(SDL_FingerID id) { std::replace(fingers.begin(), fingers.end(), id, kLifted); }

  void PressAt(int x, int y, std::vector<InputEvent>& events) {
    // Goes through `Take` like a real press, so that it gets the same capture, scale and finger
    // number.
    SDL_Event press{.type = SDL_MOUSEBUTTONDOWN};
    press.button.button = SDL_BUTTON_LEFT;
    press.button.x = x, press.button.y = y;
    Take(press, events);
  }

  // Finds presses that SDL has lost track of by comparing its own view of the button with the
  // system's. Without focus, a button that SDL believes held but the system does not was let go
  // elsewhere. Once focus is back and the button is down over the window, the missing press is
  // made up here; `Take` clears the flag, so this happens once.
  void LookAtButton(std::vector<InputEvent>& events) {
    if (focus && !isLetGoElsewhere) return;
    int x = 0, y = 0;
    const bool isHeld = (SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK) != 0,
               seemsHeld = (SDL_GetMouseState(&x, &y) & SDL_BUTTON_LMASK) != 0;
    if (!focus && seemsHeld && !isHeld) isLetGoElsewhere = true;
    if (focus && isHeld && SDL_GetMouseFocus() == window) PressAt(x, y, events);
  }

  void Take(const SDL_Event& event, std::vector<InputEvent>& events) {
    switch (event.type) {
      case SDL_WINDOWEVENT:
        TakeWindow(event.window);
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        // A mouse that SDL makes up from touches is left out, as the fingers arrive in events of
        // their own.
        if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT)
          break;
        // A release with the flag still set means that its press was never told, so one is put
        // before it.
        if (std::exchange(isLetGoElsewhere, false) && event.type == SDL_MOUSEBUTTONUP)
          PressAt(event.button.x, event.button.y, events);
        SDL_CaptureMouse(event.type == SDL_MOUSEBUTTONDOWN
                             ? SDL_TRUE
                             : SDL_FALSE);  // a drag may leave the window
        events.push_back(
            {event.type == SDL_MOUSEBUTTONDOWN ? InputEvent::PointerDown : InputEvent::PointerUp,
             event.button.x * Density(), event.button.y * Density(), Finger(kMouse)});
        // Lifted after the event is pushed, so that the release still carries the number of its
        // press.
        if (event.type == SDL_MOUSEBUTTONUP) Lift(kMouse);
        break;
      case SDL_MOUSEMOTION:
        TakeMotion(event.motion, events);
        break;
      case SDL_MOUSEWHEEL:
        events.push_back({InputEvent::Wheel, event.wheel.preciseX, event.wheel.preciseY});
        break;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP:
        TakeFinger(event.tfinger, events);
        break;
      case SDL_KEYDOWN:
        // F11 and Alt+Enter switch between full screen and window, and this press goes no further.
        // Held keys do not switch again.
        if (event.key.repeat == 0 &&
            (event.key.keysym.sym == SDLK_F11 ||
             (event.key.keysym.sym == SDLK_RETURN && (event.key.keysym.mod & KMOD_ALT) != 0))) {
          FillScreen(window, !FillsScreen(window));
          break;
        }
        [[fallthrough]];
      case SDL_KEYUP:
        if (event.key.repeat && !Repeats(event.key.keysym)) break;
        TakeKey(event.key.keysym, event.type == SDL_KEYDOWN, events);
        break;
      case SDL_TEXTINPUT:
        events.push_back({.kind = InputEvent::Text, .text = event.text.text});
        break;
      case SDL_TEXTEDITING:
        events.push_back(
            {.kind = InputEvent::Composed, .text = event.edit.text, .cursor = event.edit.start});
        break;
      case SDL_TEXTEDITING_EXT:
        // SDL hands this text over to whoever takes the event, so it is freed below once the event
        // is made.
        events.push_back({.kind = InputEvent::Composed,
                          .text = event.editExt.text,
                          .cursor = event.editExt.start});
        SDL_free(event.editExt.text);
        break;
      case SDL_CONTROLLERDEVICEADDED:
        // Here `which` is the index of the device, but on removal it is the instance id. The map
        // is therefore keyed by the id, which has to be asked for.
        if (SDL_GameController* pad = SDL_GameControllerOpen(event.cdevice.which))
          pads[SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad))] = pad;
        break;
      case SDL_CONTROLLERDEVICEREMOVED:
        if (const auto pad = pads.find(event.cdevice.which); pad != pads.end()) {
          SDL_GameControllerClose(pad->second);
          pads.erase(pad);
          // A pad pulled out with its stick tilted sends no more moves, so the stick is centred
          // for it.
          PushStick(0, 0, events);
        }
        break;
      case SDL_CONTROLLERBUTTONDOWN:
      case SDL_CONTROLLERBUTTONUP:
        PushKey(KeyOf(event.cbutton.button), event.type == SDL_CONTROLLERBUTTONDOWN, events);
        break;
      case SDL_CONTROLLERAXISMOTION:
        TakeAxis(event.caxis, events);
        break;
    }
  }

  static void Paste(std::vector<InputEvent>& events) {
    char* copied = SDL_GetClipboardText();
    events.push_back({.kind = InputEvent::Text, .text = copied});
    SDL_free(copied);
  }

  void TakeWindow(const SDL_WindowEvent& event) {
    if (event.event == SDL_WINDOWEVENT_SIZE_CHANGED) Measure();
    // A minimized window counts as one without focus, until SDL reports that focus was gained.
    if (event.event == SDL_WINDOWEVENT_FOCUS_LOST || event.event == SDL_WINDOWEVENT_MINIMIZED)
      focus = false;
    if (event.event == SDL_WINDOWEVENT_FOCUS_GAINED) focus = true;
    if (event.event == SDL_WINDOWEVENT_EXPOSED) uncovered = true;
    if (!focus) stickX = stickY = 0;  // its next move is news, whatever it says
  }

  void TakeMotion(const SDL_MouseMotionEvent& event, std::vector<InputEvent>& events) {
    if (event.which == SDL_TOUCH_MOUSEID) return;
    const bool isPressed = (event.state & SDL_BUTTON_LMASK) != 0;
    if (!isPressed && IsTouched()) return;  // a mouse that was pushed leads nobody
    // A move without a button goes by number 0 and takes no place in `fingers`; a drag keeps the
    // number of its press.
    events.push_back({InputEvent::PointerMove, event.x * Density(), event.y * Density(),
                      isPressed ? Finger(kMouse) : 0});
  }

  void TakeFinger(const SDL_TouchFingerEvent& event, std::vector<InputEvent>& events) {
    const int finger = Finger(event.fingerId);
    const auto kind = event.type == SDL_FINGERDOWN ? InputEvent::PointerDown
                      : event.type == SDL_FINGERUP ? InputEvent::PointerUp
                                                   : InputEvent::PointerMove;
    events.push_back(
        {kind, event.x * static_cast<float>(width), event.y * static_cast<float>(height), finger});
    if (event.type == SDL_FINGERUP) Lift(event.fingerId);
  }

  void TakeAxis(const SDL_ControllerAxisEvent& event, std::vector<InputEvent>& events) {
    // The axis runs from -32768 to 32767, so its lowest value would fall just below -1. A reading
    // of 3000 is 0.09 and counts as rest; 16000 is 0.49 and stays as it is.
    const float raw = std::clamp(event.value / 32767.f, -1.f, 1.f);
    const float value = std::abs(raw) < stickRest ? 0 : raw;
    if (event.axis == SDL_CONTROLLER_AXIS_LEFTX) PushStick(value, stickY, events);
    // SDL's axis grows downwards, while up is positive here.
    if (event.axis == SDL_CONTROLLER_AXIS_LEFTY) PushStick(stickX, -value, events);
  }

  void PushStick(float x, float y, std::vector<InputEvent>& events) {
    // Jitter within the rest zone is 0 each time and so makes no events.
    if (x == stickX && y == stickY) return;
    stickX = x, stickY = y;
    events.push_back({InputEvent::Stick, x, y});
  }

  static void TakeKey(const SDL_Keysym& key, bool down, std::vector<InputEvent>& events) {
    const bool isEdited = down && SDL_IsTextInputActive();
    // While text is being entered, a paste becomes a text event in place of its key press. Without
    // text input the same keys go on as plain ones.
    if (isEdited && IsPaste(key)) return Paste(events);
    const bool isAll = isEdited && IsWithControl(key, SDLK_a, SDL_SCANCODE_A);
    PushKey(isAll ? Key::SelectAll : KeyOf(key), down, events, (key.mod & KMOD_SHIFT) != 0);
  }

  static void PushKey(Key key, bool down, std::vector<InputEvent>& events, bool shift = false) {
    if (key == Key::None) return;
    events.push_back(
        {.kind = down ? InputEvent::KeyDown : InputEvent::KeyUp, .key = key, .shift = shift});
  }
};

Controls::Controls(SDL_Window* window) : parts_(std::make_unique<Parts>()) {
  // The click that brings the window to the front also counts as a click in it.
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // else long ones come in pieces
  SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);            // the game does without one
  // SDL may start text input by itself on a desktop; it has to be off until `TakeText` asks for
  // it.
  SDL_StopTextInput();
  parts_->window = window;
  parts_->Measure();
  // SDL leaves these events out unless asked, and `HearDesktop` lives on them.
  SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
  // Last, because `Hear` may be called from now on and needs the window.
  SDL_AddEventWatch(Parts::Hear, parts_.get());
}

Controls::~Controls() {
  // The watch goes first, since it holds a bare pointer to the parts that are about to be
  // destroyed.
  SDL_DelEventWatch(Parts::Hear, parts_.get());
  for (const auto& [id, pad] : parts_->pads) SDL_GameControllerClose(pad);
  SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

std::vector<InputEvent> Controls::Poll() {
  // What `WaitForFocus` kept is older than anything in SDL's queue, so it leads.
  std::vector<InputEvent> events = std::exchange(parts_->cameBack, {});
  for (SDL_Event event; SDL_PollEvent(&event);) parts_->Take(event, events);
  // After the queue, so that focus and the flag are up to date.
  parts_->LookAtButton(events);
  // Taken at 1000 ms, the keyboard counts as locked from 1501 on; a shorter grab does not cost the
  // focus. The unsigned difference stays right when the ticks wrap around.
  parts_->isLocked = parts_->takenAt && SDL_GetTicks() - *parts_->takenAt > kLongGrab;
  return events;
}

void Controls::WaitForFocus(int milliseconds) {
  // Without an event to fill, SDL leaves what it finds in the queue, and `Poll` takes it from
  // there.
  SDL_WaitEventTimeout(nullptr, milliseconds);
  std::vector<InputEvent> events = Poll();
  // Input that came without focus is dropped. If focus has returned, the events are kept for the
  // next `Poll`, so that the click that brought it back is not lost.
  if (HasFocus()) parts_->cameBack = std::move(events);
}

void Controls::TakeText(bool wanted) {
  if (wanted == (SDL_IsTextInputActive() == SDL_TRUE)) return;
  wanted ? SDL_StartTextInput() : SDL_StopTextInput();
}

void Controls::ShowCursor(glm::vec4 box) {
  // The box comes in pixels and SDL wants window units, the reverse of what is done for the mouse.
  box /= parts_->Density();
  const SDL_Rect place{int(box.x), int(box.y), int(box.z), int(box.w)};
  SDL_Rect& shown = parts_->cursor;
  // SDL is told just when the place changes, so this may be called every frame.
  if (SDL_RectEquals(&place, &shown)) return;
  SDL_SetTextInputRect(&(shown = place));
}

bool Controls::HasFocus() const { return parts_->focus && !parts_->isLocked; }
bool Controls::IsClosed() const { return parts_->closed; }
bool Controls::IsDestroyed() const { return parts_->destroyed; }
bool Controls::TakeUncovered() { return std::exchange(parts_->uncovered, false); }
void Controls::WhenClosed(std::function<void()> act) {
  // When the window is closed already, `act` runs at once. `Hear` will not run it a second time,
  // as `closed` stays set.
  if (IsClosed()) act();
  parts_->whenClosed = std::move(act);
}
