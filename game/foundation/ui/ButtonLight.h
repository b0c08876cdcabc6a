// What a button does under the finger: it grows a little, lights up, or both.
#pragma once
#include "engine/ui/Pointer.h"

class Material;

enum class ButtonDown { ScaleAndLiget, Scale, Light, None };

class ButtonLight : public Touchable {
 public:
  ButtonDown _buttonDown = ButtonDown::ScaleAndLiget;
  float _targetScale = 1.05f;  // pressed
  float _origeScale = 1;       // at rest
  FIELDS(_buttonDown, _targetScale, _origeScale)

  void SetScale(float pressed, float rest) {
    _targetScale = pressed;
    _origeScale = rest;
  }

  void Created() override;
  void Disabled() override;
  bool Accepts() const override;
  void Pressed(const Pointer&) override;
  void Released(const Pointer&) override;

 private:
  const Material* temp_Material = nullptr;
  bool down_ = false;
  bool Scales() const {
    return _buttonDown == ButtonDown::ScaleAndLiget || _buttonDown == ButtonDown::Scale;
  }
  bool Lights() const {
    return _buttonDown == ButtonDown::ScaleAndLiget || _buttonDown == ButtonDown::Light;
  }
};
