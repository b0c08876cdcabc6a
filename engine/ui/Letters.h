// The letters of the game: Noto Sans for ten languages and the icons of Material Design, which
// stand in the same texts as characters U+F101 to U+F8FF. Works without a window.
// Lengths are in parts of the letter size unless told otherwise; y points down.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace letters {

enum class Weight { Black, Bold };

struct Glyph {
  uint8_t face;
  uint32_t id;    // number within the face
  uint32_t from;  // first byte of its character in the text
  float advance, dx, dy;
};

// Han letters differ between languages; those that have none read the mainland's.
void SetLanguage(int32_t language);  // a Language of engine/platform/Device.h

// The icon's character by its name in the font, "close"; empty and complained of: there is none.
std::string Icon(std::string_view name);

std::vector<Glyph> Shape(std::string_view text, Weight weight);  // kerned, from left to right
bool HasPicture(char32_t character);                             // in the present language's font
float BaselineBelowMiddle(uint8_t face);                         // of a line

struct Bitmap {
  int left = 0, top = 0;  // pixels from the pen to the upper left corner
  int width = 0, height = 0;
  std::vector<uint8_t> coverage;
};
// `outline` grows the shape all around, with round joins; `shift` moves it right by a part of a
// pixel. Both and the size are in pixels.
Bitmap Draw(uint8_t face, uint32_t glyph, float size, float outline, float shift);

}  // namespace letters
