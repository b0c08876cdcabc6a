// The stick under the thumb that leads the squad. It appears where the finger lands on its area;
// the keys W A S D, the arrows and a gamepad move it as well.
#pragma once
#include "engine/ui/Pointer.h"

enum class Key : int;

class Joystick : public Touchable {
 public:
  Ref<SceneObject> ring, knob;
  float reach = 90;  // units from the middle to the full push
  FIELDS(Optional(ring), Optional(knob), reach)

  float X() const { return push_.x; }  // -1 to 1, right
  float Y() const { return push_.y; }  // -1 to 1, up
  // "Horizontal", "Vertical": of the joystick in the scene.
  static float Axis(std::string_view name);

  // Each frame while it is pushed that way.
  Event<> pressUp, pressDown, pressLeft, pressRight;
  void RemoveAllHandlers();

  void Created() override;
  void Enabled() override;
  void Disabled() override;
  void Update() override;
  bool Accepts() const override { return IsEnabled(); }
  Drags TakesDrag(vec2) const override { return Drags::AtOnce; }
  void Pressed(const Pointer& pointer) override;
  void Moved(const Pointer& pointer) override;
  void Released(const Pointer& pointer) override;

 private:
  void Show();
  static inline Ref<Joystick> current_;
  vec2 push_{0}, middle_{0}, rest_{0};
  bool held_ = false;
  int finger_ = 0;  // that leads
};

namespace ui {
vec2 KeyPush();              // by keys or gamepad, at most 1 long
bool IsBackPressed();        // Escape or the back key, in this frame
bool IsBackFromElsewhere();  // another window had the focus until this frame
bool IsKeyPressed(Key key);  // went down in this frame
}  // namespace ui
