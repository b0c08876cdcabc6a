#include "engine/ui/TextLayout.h"

#include <algorithm>
#include <string_view>

namespace {

constexpr float kSmallest = 0.6f;     // of the authored size
constexpr float kSmallestWord = 0.3f;  // rather than tear a word
constexpr float kTightening = 0.01f;  // the Black weight is set a little closer

struct ColorChange {
  size_t at;  // byte
  int16_t color;
};

struct Paragraph {  // the whole text, shaped once
  std::string plain;
  std::vector<letters::Glyph> glyphs;
  std::vector<int16_t> colors;  // one a glyph
  std::vector<Color> palette;
};

struct Line {
  size_t from, to;  // glyphs
  float width;      // parts of the size, without the blank at its end
};

char32_t CharacterAt(std::string_view text, size_t at) {
  const auto byte = [&](size_t i) {
    return at + i < text.size() ? char32_t(uint8_t(text[at + i])) : 0;
  };
  const char32_t first = byte(0);
  if (first < 0x80) return first;
  if (first < 0xE0) return (first & 0x1F) << 6 | (byte(1) & 0x3F);
  if (first < 0xF0) return (first & 0x0F) << 12 | (byte(1) & 0x3F) << 6 | (byte(2) & 0x3F);
  return (first & 7) << 18 | (byte(1) & 0x3F) << 12 | (byte(2) & 0x3F) << 6 | (byte(3) & 0x3F);
}

bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }

// Han and kana may break after every letter; Hangul breaks at blanks like Latin.
bool IsHan(char32_t c) {
  return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xF900 && c < 0xFB00) ||
         (c >= 0xFF00 && c < 0xFFA0) || c >= 0x20000;
}

bool MayNotBegin(char32_t c) {
  static constexpr std::u32string_view closers =
      U"、。，．：；！？）」』】》〉〕］｝”’…ーぁぃぅぇぉっゃゅょァィゥェォッャュョ々!?,.:;)]}%";
  return closers.find(c) != closers.npos;
}

bool MayNotEnd(char32_t c) {
  static constexpr std::u32string_view openers = U"（「『【《〈〔［｛“‘([{$";
  return openers.find(c) != openers.npos;
}

bool MayBreak(char32_t before, char32_t after) {
  if (IsBlank(after)) return false;  // blanks stay at the line's end
  if (IsBlank(before)) return true;
  if (MayNotBegin(after) || MayNotEnd(before)) return false;
  return IsHan(before) || IsHan(after) || before == '-' || before == '/';
}

std::string TakeMarks(const std::string& text, std::vector<ColorChange>& changes,
                      std::vector<Color>& palette) {
  std::string plain;
  std::vector<int16_t> open;
  for (size_t at = 0; at < text.size();) {
    const std::string_view rest = std::string_view(text).substr(at);
    const size_t end = rest.starts_with("<color=") ? rest.find('>') : rest.npos;
    if (end != rest.npos) {
      std::string_view name = rest.substr(7, end - 7);
      if (name.size() > 1 && name.front() == '"') name = name.substr(1, name.size() - 2);
      open.push_back(int16_t(palette.size()));
      palette.push_back(ColorFrom(name));
      changes.push_back({plain.size(), open.back()});
      at += end + 1;
    } else if (rest.starts_with("</color>")) {
      if (!open.empty()) open.pop_back();
      changes.push_back({plain.size(), open.empty() ? int16_t(-1) : open.back()});
      at += 8;
    } else {
      plain += text[at++];
    }
  }
  return plain;
}

Paragraph Read(const std::string& text, const TextLook& look) {
  Paragraph result;
  std::vector<ColorChange> changes;
  result.plain = look.rich ? TakeMarks(text, changes, result.palette) : text;
  result.glyphs = letters::Shape(result.plain, look.weight);
  size_t next = 0;
  int16_t color = -1;
  for (letters::Glyph& glyph : result.glyphs) {
    while (next < changes.size() && changes[next].at <= glyph.from) color = changes[next++].color;
    result.colors.push_back(color);
    const char first = result.plain[glyph.from];
    if (first == '\n' || first == '\r') glyph.advance = 0;
    else if (look.weight == letters::Weight::Black) glyph.advance -= kTightening;
  }
  return result;
}

// Breaks at line ends and, where a width is given (parts of the size), before words that pass it.
std::vector<Line> Break(const Paragraph& text, float width, bool* torn = nullptr) {
  struct Place {
    size_t glyph;
    float x, inked;  // inked: the end of the last letter that is no blank
  };
  std::vector<Line> lines;
  size_t from = 0;
  Place now{0, 0, 0}, split{0, 0, 0};  // split: the last place where the line may end
  char32_t before = 0;
  for (size_t i = 0; i < text.glyphs.size(); i++) {
    const char32_t c = CharacterAt(text.plain, text.glyphs[i].from);
    now.glyph = i;
    if (c == '\n') {
      lines.push_back({from, i, now.inked});
      from = i + 1;
      now = split = {from, 0, 0};
      before = 0;
      continue;
    }
    if (i > from && MayBreak(before, c)) split = now;
    const float advance = text.glyphs[i].advance;
    if (width > 0 && now.x + advance > width + 0.001f && !IsBlank(c) && i > from) {
      if (split.glyph == from) {  // a word longer than the line
        split = now;
        if (torn) *torn = true;
      }
      lines.push_back({from, split.glyph, split.inked});
      from = split.glyph;
      now.x -= split.x;
      split = {from, 0, 0};
    }
    now.x += advance;
    if (!IsBlank(c)) now.inked = now.x;
    before = c;
  }
  lines.push_back({from, text.glyphs.size(), now.inked});
  return lines;
}

float Widest(const std::vector<Line>& lines) {
  float widest = 0;
  for (const Line& line : lines) widest = std::max(widest, line.width);
  return widest;
}

// The largest size at which the text stands in its box, and its lines at that size.
std::vector<Line> Fit(const Paragraph& text, const TextLook& look, vec2 box, float& size) {
  size = look.size;
  if (box.x <= 0 || size <= 0) return Break(text, 0);
  if (!look.wrap) {
    std::vector<Line> lines = Break(text, 0);
    const float room = box.x / (Widest(lines) * size + 0.001f);
    if (room >= 1 || !look.fit) return lines;
    size *= std::max(room, kSmallest);
    if (room >= kSmallest) return lines;
  }
  for (float part = look.wrap ? 1 : kSmallest;; part -= 0.05f) {
    size = look.size * part;
    bool torn = false;
    std::vector<Line> lines = Break(text, box.x / size, &torn);
    const bool fits = !torn && lines.size() * look.lineHeight * size <= box.y + 1;
    if (fits || !look.fit || part < (torn ? kSmallestWord : kSmallest) + 0.01f) return lines;
  }
}

float Offset(Align align, float room) {
  return align == Align::Start ? 0 : align == Align::Middle ? room / 2 : room;
}

}  // namespace

TextLayout LayOut(const std::string& text, const TextLook& look, vec2 box) {
  TextLayout result;
  Paragraph paragraph = Read(text, look);
  const std::vector<Line> lines = Fit(paragraph, look, box, result.size);
  const float pitch = look.lineHeight * result.size;
  result.lines = int(lines.size());
  result.extent = {Widest(lines) * result.size, lines.size() * pitch};
  float middle = Offset(look.down, box.y - result.extent.y) + pitch / 2;
  for (const Line& line : lines) {
    float x = Offset(look.across, box.x - line.width * result.size);
    for (size_t i = line.from; i < line.to; i++) {
      const letters::Glyph& glyph = paragraph.glyphs[i];
      const vec2 pen{x + glyph.dx * result.size,
                     middle + (letters::BaselineBelowMiddle(glyph.face) + glyph.dy) * result.size};
      result.letters.push_back({glyph, pen, paragraph.colors[i]});
      x += glyph.advance * result.size;
    }
    middle += pitch;
  }
  result.plain = std::move(paragraph.plain);
  result.colors = std::move(paragraph.palette);
  return result;
}

vec2 PreferredSize(const std::string& text, const TextLook& look) {
  const std::vector<Line> lines = Break(Read(text, look), 0);
  return {Widest(lines) * look.size, lines.size() * look.lineHeight * look.size};
}
