// What can be seen in the interface: the base of Image and Text.
#pragma once
#include "engine/object/Component.h"

class Painter;
struct LetterColors;
struct Place;

class Graphic : public Component {
 public:
  Color color;
  bool takesTouches = true;  // covers what lies below it
  FIELDS(color, takesTouches)

  float Alpha() const { return color.a; }
  void SetAlpha(float alpha) { color.a = alpha; }

  struct Context {  // what the tree above brings
    float alpha = 1;
    float sink = 0;                         // how far the button is pressed
    const LetterColors* surface = nullptr;  // what it stands on
  };
  virtual void Draw(Painter& painter, const Place& place, vec2 size, const Context& context) = 0;
};
