// Puts children in rows and columns, again whenever one changes its size or scale, comes, goes, is
// shown or hidden, and at once when it is switched off and on. Hidden ones take no place; negative
// heights count. A row or column grows with a child that grows; a grid's cells stay as they are.
#pragma once
#include "engine/object/Component.h"

class Rect;

class Layout : public Component {
 public:
  vec4 padding{0, 0, 0, 0};  // left, top, right, bottom
  vec2 spacing{0, 0};
  vec2 align{0.5f, 0};  // of the content in the own size, from the upper left
  bool fits = false;    // grows and shrinks with its content
  FIELDS(padding, spacing, align, fits)

  void Enabled() override;
  void Disabled() override;
  virtual void Arrange() = 0;
  static void ArrangeAll();  // those whose children changed, the innermost first

 protected:
  virtual void Measure() {}
  Rect* Item(int child) const;  // none: it takes no place
  std::vector<Rect*> Items() const;
  vec2 Begin(vec2 content);  // fits the own size; where the first item's corner goes
  virtual bool FitsX() const { return true; }
  virtual bool FitsY() const { return true; }

 private:
  void Settle();
  bool HasChanged();
  vec4 settledPadding_{0};
  vec2 settledSpacing_{0};
};

class VerticalLayout : public Layout {
 public:
  void Arrange() override;
  bool FitsX() const override { return false; }
};

class HorizontalLayout : public Layout {
 public:
  bool words = false;  // its texts are as wide as what they say
  float most = 0;      // all together with `words`; the widest text gives way. 0: no limit
  FIELDS(words, most)
  void Arrange() override;
  void Measure() override;
  bool FitsY() const override { return false; }
};

class GridLayout : public Layout {
 public:
  vec2 cell{100, 100};
  int columns = 0;             // 0: as many as fit
  bool alignsLastRow = false;  // a row that is not full stands as `align` says, not at the left
  // Who is there keeps its cell while others come and go, until the grid is shown anew: a finger on
  // its way must not find another one.
  bool steady = false;
  FIELDS(cell, columns, alignsLastRow, steady)
  void Enabled() override;
  void Arrange() override;
  bool FitsX() const override { return columns > 0; }

 private:
  std::vector<Rect*> InTheirCells();  // gaps are empty
  std::vector<Ref<SceneObject>> cells_;
  double shown_ = 0;
};
