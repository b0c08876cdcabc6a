// What can be clicked. On a plastic plate its cap sinks with everything that stands on it.
#pragma once
#include "engine/ui/Pointer.h"

class Button : public Touchable {
 public:
  bool interactable = true;  // off: it swallows presses
  bool greys = true;         // and a plastic button loses its colour
  Calls click;               // bound in the scene file; stays apart from `clicked`
  FIELDS(interactable, greys, click)

  Event<SceneObject*> clicked;  // gets the pressed object

  static inline void (*afterClick)() = [] {};  // of a plastic button or a toggle

  void Click();  // as if it were clicked; no operation: buttons call a "Click" of their own object
  float Sink() const { return sink_; }  // 0 up, 1 down

  bool Accepts() const override { return interactable && IsEnabled(); }
  void Pressed(const Pointer&) override { down_ = true; }
  void Released(const Pointer&) override { down_ = false; }
  void Clicked(const Pointer&) override { Click(); }
  void Update() override;  // 0.05 s down, 0.12 s up, a little too far
  void Disabled() override { down_ = false, sink_ = 0, risen_ = 1; }
  bool GoesOnInPause() const override { return true; }

 private:
  bool down_ = false;
  float sink_ = 0, risen_ = 1;
};

// On or off, with a mark that shows it.
class Toggle : public Touchable {
 public:
  bool on = false;  // code changes it by Set
  bool interactable = true;
  Ref<SceneObject> mark;
  Calls change;
  FIELDS(on, interactable, mark, change)

  Event<bool> changed;  // also when code sets it
  void Set(bool newOn);

  void Enabled() override;
  bool Accepts() const override { return interactable && IsEnabled(); }
  void Clicked(const Pointer&) override { Set(!on), Button::afterClick(); }
};

class Slider : public Touchable {
 public:
  float value = 0;  // 0 to 1; code changes it by Set
  bool interactable = true;
  Ref<SceneObject> part, knob;  // the filled part and what the finger moves
  FIELDS(value, interactable, part, knob)

  Event<float> changed;
  void Set(float newValue);

  void Enabled() override { Show(); }
  bool Accepts() const override { return interactable && IsEnabled(); }
  Drags TakesDrag(vec2) const override { return Drags::AtOnce; }
  void Pressed(const Pointer& pointer) override { Moved(pointer); }
  void Moved(const Pointer& pointer) override;

 private:
  void Show();
};

// One line that the player types.
class InputField : public Touchable {
 public:
  std::string text;
  Ref<SceneObject> label;  // its Text shows what was typed
  std::string hint;        // while it is empty
  int most = 40;           // characters
  FIELDS(text, label, hint, most)

  Event<std::string> changed;
  Event<> entered;  // by the Enter key
  Event<> tooLong;  // what was typed or pasted has no room, and is left out
  void SetText(std::string newText);
  void Clear() { SetText({}); }
  void Type(const std::string& typed);
  void Erase();  // the last character
  void Enter();

  static inline Ref<InputField> focused;  // typing goes there
  void Enabled() override { Show(); }
  void Disabled() override;
  void Clicked(const Pointer&) override;

 private:
  void Show();
};
