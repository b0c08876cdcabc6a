#include "engine/ui/Button.h"

#include <algorithm>

#include "engine/object/Register.h"
#include "engine/time/Tween.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"

REGISTER(Button, Touchable)
REGISTER(Toggle, Touchable)
REGISTER(Slider, Touchable)
REGISTER(InputField, Touchable)

namespace {
constexpr float kSinks = 0.05f, kRises = 0.12f;  // seconds

void WriteText(SceneObject* object, const std::string& text) {
  if (Text* shown = object ? object->Get<Text>() : nullptr) shown->text = text;
}
}  // namespace

// ---------------------------------------------------------------- Button
void Button::Click() {
  const Calls bound = click;
  const bool isPlastic = greys;
  clicked(object);
  Invoke(bound);
  if (isPlastic) afterClick();
}

void Button::Update() {
  if (down_) {
    sink_ = std::min(1.f, sink_ + Time::unscaledDelta / kSinks);
    risen_ = 0;
  } else if (risen_ < 1) {
    risen_ = std::min(1.f, risen_ + Time::unscaledDelta / kRises);
    sink_ = 1 - Eased(OutBack, risen_);
  }
}

// ---------------------------------------------------------------- Toggle
void Toggle::Enabled() {
  if (SceneObject* shown = mark.get()) shown->Show(on);
}

void Toggle::Set(bool newOn) {
  if (on == newOn) return;
  on = newOn;
  Enabled();
  const Calls bound = change;
  changed(on);
  Invoke(bound);
}

// ---------------------------------------------------------------- Slider
void Slider::Set(float newValue) {
  newValue = Clamp01(newValue);
  if (value == newValue) return;
  value = newValue;
  Show();
  changed(value);
}

void Slider::Show() {
  const Rect& rect = RectOf(*object);
  if (SceneObject* filled = part.get()) RectOf(*filled).SetWidth(rect.size.x * value);
  if (SceneObject* handle = knob.get())
    handle->SetLocalPosition({rect.Low().x + rect.size.x * value, handle->LocalPosition().y, 0});
}

void Slider::Moved(const Pointer& pointer) {
  const Rect& rect = RectOf(*object);
  Set((object->ToLocal(vec3(pointer.position, object->Position().z)).x - rect.Low().x) /
      rect.size.x);
}

// ---------------------------------------------------------------- InputField
void InputField::SetText(std::string newText) {
  if (text == newText) return;
  text = std::move(newText);
  Show();
  changed(text);
}

void InputField::Type(const std::string& raw) {
  std::string typed = Readable(raw);  // copied codes bring line ends and invisible marks along
  std::erase(typed, '\n');
  const auto characters = [](const std::string& s) {
    return std::count_if(s.begin(), s.end(), [](char c) { return (c & 0xC0) != 0x80; });
  };
  if (characters(text) + characters(typed) > most) return tooLong();
  SetText(text + typed);
}

void InputField::Enter() {
  focused = nullptr;
  entered();
}

void InputField::Erase() {
  std::string rest = text;
  while (!rest.empty() && (rest.back() & 0xC0) == 0x80) rest.pop_back();
  if (!rest.empty()) rest.pop_back();
  SetText(rest);
}

void InputField::Disabled() {
  if (focused == this) focused = nullptr;
}

void InputField::Clicked(const Pointer&) {
  focused = this;
  Show();
}

void InputField::Show() {
  const bool isKey = text.starts_with('@');  // what is typed is no key of a text
  WriteText(label, text.empty() && focused != this ? hint : isKey ? " " + text : text);
}
