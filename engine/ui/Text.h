// Words on the screen. They take the colours that suit the surface they stand on (see "letters" in
// content/ui/pictures.xml) until `color` is written; <color=#RRGGBB> marks parts of them.
// A text "@Fight" is the key of a text that the game has in several languages.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/TextLayout.h"

class Text : public Graphic {
 public:
  Text();
  ~Text() override;
  std::string text;
  std::string icon;  // a name, "close": stands before the text, which takes it in when it is loaded
  float fontSize = 30;
  float lineSpacing = 1;  // parts of the usual distance
  bool bold = false;      // for sentences; else the heavy weight
  bool wrap = false;      // breaks at the edge; else it shrinks, down to 60 %
  bool richText = true;
  Align across = Align::Middle, down = Align::Middle;
  Color outline{0, 0, 0, 0};  // clear: what suits the surface
  float outlineWidth = -1;    // units; below 0: what suits the surface
  float fall = -1;  // seconds since its letters began to drop in, one by one; below 0: they stand
  bool counts = false;  // in sight, its numbers run to what they are now; rules read the new ones
  FIELDS(text, icon, fontSize, lineSpacing, bold, wrap, richText, across, down, outline,
         outlineWidth, fall, counts)

  struct Typing {  // by bytes of `text`
    size_t cursor = 0;
    size_t from = 0, to = 0;  // what is selected, or still being composed
    bool isComposed = false;
    double since = 0;  // the cursor blinks from then on
  };
  std::optional<Typing> typing;           // while somebody types here
  vec4 CursorBox() const;                 // on the canvas: lower left corner and size
  size_t ByteAt(vec2 canvasPoint) const;  // where a cursor stands nearest to it

  std::string toCome;  // goes on after `text`, unseen yet: letters that are typed keep their places

  // A part of the way to a text that differs only in its amounts; to any other at once.
  static std::string Between(const std::string& from, const std::string& to, double part);
  void SetText(std::string newText) { text = std::move(newText); }
  static inline std::string (*translate)(const std::string& key) = nullptr;
  float PreferredWidth() const;                // unbroken, at full size
  std::string Shown() const;                   // without marks
  std::string LinkAt(vec2 canvasPoint) const;  // the keyword of <a href=keyword>; empty: none there
  const TextLayout& LaidOut(vec2 size) const;  // as it stands in a box of that size
  Color ShownColor() const;                    // white while it suits the surface

  void Loaded() override;
  void Draw(Painter& painter, const Place& place, vec2 size, const Context& context) override;

 private:
  TextLook Look() const;
  const TextLayout& LaidOut(const std::string& words, vec2 size) const;
  const std::string& Counted();
  vec2 InLayout(vec2 canvasPoint) const;
  void DrawMarked(Painter& painter, const Place& place, const TextLayout& layout, Color color,
                  float alpha) const;
  void DrawCursor(Painter& painter, const Place& place, const TextLayout& layout, Color color,
                  float alpha) const;
  std::string Words() const {
    return translate && text.starts_with('@') ? translate(text.substr(1)) : text;
  }
  struct Cache;
  mutable std::unique_ptr<Cache> cache_;
  std::optional<vec2> seenAt_;  // in the last picture
  double moved_ = -1;
};

// Beside a Text: tells which of its links was touched.
class LinkImageText : public Touchable {
 public:
  Event<std::string> linkClicked;  // with the keyword
  void Clicked(const Pointer& pointer) override;
};
