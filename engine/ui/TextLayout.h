// Sets a text into its box: colour marks, line breaks, shrinking, alignment.
// Units of the canvas; x right and y down from the upper left corner of the box.
#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/object/Math.h"
#include "engine/ui/Letters.h"

enum class Align { Start, Middle, End };

struct TextLook {
  letters::Weight weight = letters::Weight::Black;
  float size = 30;
  float lineHeight = 1.16f;  // parts of the size
  Align across = Align::Middle, down = Align::Middle;
  bool wrap = false;  // sentences break at the box's edge; else they shrink first
  bool fit = true;    // shrinks to the box, down to 60 %
  bool rich = true;   // <color=#RRGGBB> ... </color>, may be nested; <a href=privacy> ... </a>
  bool operator==(const TextLook&) const = default;
};

// What can be shown of it: all line ends are \n, a tab is a blank, and characters without a
// picture, which fonts draw as boxes, are gone.
std::string Readable(std::string_view text);

struct TextLayout {
  struct Letter {
    letters::Glyph glyph;
    vec2 pen;       // on the baseline
    int16_t color;  // index into `colors`, -1: the text's own
    int16_t link;   // index into `links`, -1: none
  };
  std::string plain;  // the text without marks
  std::vector<Letter> letters;
  std::vector<Color> colors;
  std::vector<std::string> links;
  float size = 0;  // after shrinking
  vec2 extent{0};  // widest line, all lines
  int lines = 0;
  vec2 begin{0};  // of the first line, in its middle

  // A cursor, in the middle of its line, that stands before that byte of `plain`.
  vec2 CursorAt(size_t byte) const;
  size_t ByteAt(vec2 point) const;  // where a cursor stands nearest to it
  // Where this part of `plain` stands: from and to, in the middle of each of its lines.
  std::vector<std::pair<vec2, vec2>> LinesOf(size_t from, size_t to) const;

 private:
  vec2 EndOf(const Letter& letter) const;
};

TextLayout LayOut(const std::string& text, const TextLook& look, vec2 box);
vec2 PreferredSize(const std::string& text, const TextLook& look);  // unbroken, at full size
