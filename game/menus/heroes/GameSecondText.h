// Gives the large words of the hero tab the size that suits the language. What they say stands in
// the scene file and follows the language by itself.
#pragma once
#include "engine/object/Component.h"

class Text;

class GameSecondText : public Component {
 public:
  static inline Ref<GameSecondText> _insatnce;

  Ref<Text> roleplane_text, uplevel_button_text, advanced_button_text;
  FIELDS(roleplane_text, uplevel_button_text, advanced_button_text)

  void Created() override { _insatnce = this; }
  void Started() override;
  void InitText();

 private:
  float titleLift_ = 0;  // above its authored place
};
