// A window onto something larger that a finger moves.
#pragma once
#include "engine/ui/Pointer.h"

class ScrollBar;

class ScrollView : public Touchable {
 public:
  Ref<SceneObject> content;   // its position is the scroll position: read and written at any time
  Ref<SceneObject> viewport;  // none: the own rectangle
  Ref<ScrollBar> bar;
  bool horizontal = false, vertical = true;
  bool inertia = true;
  FIELDS(content, Optional(viewport), Optional(bar), horizontal, vertical, inertia)

  Event<vec2> changed;  // with the content's position, on every change
  void StopMovement() { speed_ = dragged_ = {0, 0}; }
  bool IsBeyond() const { return isBeyond_; }  // drawn or flown over its end; it comes back
  float ViewportHeight() const;
  float Part() const;  // 1 top, 0 bottom
  void SetPart(float part);
  void ScrollTo(SceneObject& row);  // brings it into view

  bool Accepts() const override { return IsEnabled(); }
  Drags TakesDrag(vec2 way) const override;
  void Pressed(const Pointer&) override { StopMovement(), held_ = true; }
  void Moved(const Pointer& pointer) override;
  void Released(const Pointer&) override { held_ = false; }
  bool Catch() override;
  void Enabled() override;
  void Disabled() override;  // back within its ends
  void LateUpdate() override;
  bool GoesOnInPause() const override { return true; }

 private:
  vec2 Low() const, High() const;   // where the content's position may rest
  vec2 Scrolled(vec2 place) const;  // along the other axis it stays
  void Glide(float dt);
  vec2 speed_{0, 0}, last_{0, 0}, dragged_{0, 0};
  bool held_ = false, isBeyond_ = false;
};

// Follows its scroll view and leads it: a finger draws the knob, code writes the value.
class ScrollBar : public Touchable {
 public:
  float value = 1;  // 1 top, 0 bottom; code changes it by Set
  Ref<ScrollView> view;
  Ref<SceneObject> knob;
  FIELDS(value, view, knob)

  Event<float> changed;
  void Set(float newValue);
  void Follow(float newValue);  // the view moved

  bool Accepts() const override { return IsEnabled(); }
  Drags TakesDrag(vec2) const override { return Drags::AtOnce; }
  void Pressed(const Pointer& pointer) override { Moved(pointer); }
  void Moved(const Pointer& pointer) override;

 private:
  float Room() const;  // that the knob has to move in
};

// Hundreds of rows shown by a few objects.
class LongList : public Component {
 public:
  Ref<ScrollView> view;
  Ref<SceneObject> row;  // the template, a hidden child of the content
  float rowHeight = 100;
  float above = 0, below = 0;  // room before the first row and after the last
  int kept = 0;                // row objects; 0: as many as fill the window
  float lead = 0;              // how far above the window rows are ready
  FIELDS(view, row, rowHeight, above, below, kept, lead)

  void SetCount(int count);
  void Refresh();
  // Depths are units below the window's upper edge.
  void ScrollToRow(float index, float depth = 0);  // 2.5: the middle of the third row comes there
  int RowAt(float depth) const;                    // may lie beyond the rows
  Event<SceneObject*, int> fill;                   // writes a row's values

  void LateUpdate() override;
  bool GoesOnInPause() const override { return true; }

 private:
  std::vector<Ref<SceneObject>> views_;
  std::vector<int> shown_;
  int count_ = 0;
};
