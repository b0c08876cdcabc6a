// Size and place of an interface object. One unit is one pixel of the 720 x 1280 canvas (1560 high
// on tall windows), y up. An object's position is the place of its pivot, counted from its
// parent's.
#pragma once
#include "engine/object/Component.h"
#include "engine/ui/Presence.h"

class Rect : public Component {
 public:
  vec2 size{100, 100};      // code changes it by SetSize
  vec2 pivot{0.5f, 0.5f};   // parts of the own size, from the lower left
  vec2 anchor{0.5f, 0.5f};  // the point of the parent it keeps its distance to
  vec2 stretch{0, 0};       // 1: grows with the parent
  FIELDS(size, pivot, anchor, stretch, box, offset)

  // How authors place it; Loaded turns one of them into size and position.
  // Box: left, top, width, height from the parent's upper left corner, within its border, y down. A
  // width or height of 0 or less reaches to the other edge, or ends so much before it.
  vec4 box{kNoBox, 0, 0, 0};
  vec2 offset{0, 0};  // without a box: from the anchor to the pivot
  static constexpr float kNoBox = -1e6f;

  float Width() const { return size.x; }
  float Height() const { return size.y; }
  void SetWidth(float width) { SetSize({width, size.y}); }
  void SetHeight(float height) { SetSize({size.x, height}); }
  void SetSize(vec2 newSize);  // children keep their anchors
  vec2 AnchoredPosition() const;
  void SetAnchoredPosition(vec2 position);

  vec2 Low() const { return -pivot * size; }  // the lower left corner from the pivot
  bool Contains(vec2 canvasPoint, vec2 grown = {0, 0}) const;
  vec2 Middle() const;  // on the canvas

  void Loaded() override;

  Presence presence;
};

// The own rectangle of an interface object, made when missing.
Rect& RectOf(SceneObject& object);
