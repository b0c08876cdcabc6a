// Draws the interface: plastic boxes, pictures and letters, batched, in the order of the calls.
// The canvas counts in units, origin at the lower left, y up; a Place sets a drawing into it, whose
// own x runs right and y down from its upper left corner, as a designer measures.
#pragma once
#include <glm/glm.hpp>
#include <memory>
#include <vector>

#include "engine/object/Math.h"
#include "engine/ui/TextLayout.h"

namespace gpu {
class Texture;
}

struct Place {
  vec2 right{1, 0}, down{0, -1}, origin{0, 0};
  vec2 At(vec2 p) const { return origin + right * p.x + down * p.y; }
  Place Moved(vec2 by) const { return {right, down, At(by)}; }
};

// One piece of plastic: a rounded plate with a border inside its size, a gradient from top to
// bottom, a light band along its upper edge and a shadow.
struct BoxLook {
  float radius = 0, border = 0;
  Color line{0, 0, 0, 0}, top{0, 0, 0, 0}, bottom{0, 0, 0, 0};
  vec2 lightBand{0, 0};  // thickness from the left and from the top
  Color light{0, 0, 0, 0};
  vec2 shadowOffset{0, 0};
  float shadowBlur = 0, shadowGrow = 0;
  Color shadow{0, 0, 0, 0};
};

struct TextInk {
  Color fill;
  float outline = 0;  // units around the letters
  Color line{0, 0, 0, 0};
  float drop = 0;  // the hard shadow: the same shape moved down, in the outline's colour
};

// What a material can do to a picture. All at rest by default.
struct Effects {
  float grey = 0, white = 0, alpha = 1, power = 1;
  Color greyTint;
  float highlight = 0;    // added light, 0 to 1
  float sheen = 1;        // a band of light: 1 waits before the picture, -1 has passed it
  float sweep = 0;        // the same for frames: 0.98 begins, 0 rests
  float dissolve = 0;     // 1 gone, 0 whole
  vec2 spot{0.5f, 0.5f};  // a round hole, centre from the lower left
  float spotSize = 0;     // part of the canvas height; 0 none
  enum Fill { Whole, FromLeft, Clockwise } fill = Whole;
  float part = 1;  // how much of it shows
  bool operator==(const Effects&) const = default;
};

class Painter {
 public:
  Painter();
  ~Painter();

  // Draws into what is bound now: `pixels` wide and high, showing `canvas` units.
  void Begin(glm::ivec2 pixels, vec2 canvas);
  void End();  // sends what is left; others may then draw, and Begin goes on above them

  void Box(const Place& place, vec2 size, const BoxLook& look, float alpha = 1);
  void Picture(const Place& place, vec2 size, const gpu::Texture& picture, Color tint = {},
               vec4 part = {0, 0, 1,
                            1});  // left, top, right, bottom of the picture; beyond 1 repeats
  // At rest letters stand on whole pixels; those of a text that moves would tremble there. Between
  // 0 and 1 they are on their way from one to the other.
  void Text(const Place& place, const TextLayout& text, const TextInk& ink, float alpha = 1,
            float rest = 1);

  // Until the matching PopClip only what lies in the box shows. Boxes inside boxes add up; of
  // several rounded ones the innermost keeps its round corners.
  void PushClip(const Place& place, vec2 size, float radius);
  void PopClip();
  // For the drawings that follow; `size` is what the effect spans. None ends it.
  void SetEffects(const Effects* effects, const Place& place = {}, vec2 size = {1, 1});

  // Draws a little with one of its shaders, which makes the driver compile it.
  static constexpr int kShaders = 16;
  void Rehearse(int shader);

 private:
  struct Data;
  std::unique_ptr<Data> data_;
};
