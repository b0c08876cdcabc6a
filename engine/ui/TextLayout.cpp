/*
 * Turns a string into letters with places in a box, and finds bytes and points in the result
 * again. The text is cleaned, freed of its colour and link marks and shaped once; then lines are
 * broken, as often as needed, over the same glyphs while a size is sought that fits. Widths are
 * counted in parts of the letter size until the letters are placed, so a new size needs no new
 * shaping. Letters refer to palette and links by index and to the cleaned text by byte, and y
 * grows downwards.
 */
#include "engine/ui/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <string_view>

namespace {

constexpr float kSmallest = 0.6f;      // of the authored size
constexpr float kSmallestWord = 0.3f;  // rather than tear a word
constexpr float kTightening = 0.01f;   // the Black weight is set a little closer

constexpr Color kLinkColor{0.12f, 0.56f, 0.85f, 1};

// `at` counts in the text without its marks; color and link are indexes into palette and links, -1
// for none.
struct Change {  // of colour and link
  size_t at;     // byte
  int16_t color, link;
};

struct Paragraph {  // the whole text, shaped once
  std::string plain;
  std::vector<letters::Glyph> glyphs;
  std::vector<Change> marks;  // one a glyph
  std::vector<Color> palette;
  std::vector<std::string> links;
};

struct Line {
  size_t from, to;  // glyphs
  float width;      // parts of the size, without the blank at its end
};

// Expects `at` on the first byte of a UTF-8 character; bytes beyond the end read as 0. E3 80 81
// gives 3 << 12 | 0 << 6 | 1 = U+3001, the comma "、".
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

// Control characters, and marks for the direction of writing or for joining letters.
bool IsInvisible(char32_t c) {
  return c < 0x20 || (c >= 0x7F && c < 0xA0) || (c >= 0x200B && c < 0x2010) ||
         (c >= 0x202A && c < 0x202F) || (c >= 0x2060 && c < 0x2070) || c == 0xFEFF;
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

enum class Breaks { Anywhere, AfterPauses };  // of Chinese and Japanese

bool IsPause(char32_t c) {
  return std::u32string_view(U"、。，：；！？").find(c) != std::u32string_view::npos;
}

bool MayBreak(char32_t before, char32_t after, Breaks breaks) {
  if (IsBlank(after)) return false;      // blanks stay at the line's end
  if (MayNotBegin(after)) return false;  // nor after a blank: "Bravo !"
  if (IsBlank(before)) return true;
  if (MayNotEnd(before)) return false;
  // Blanks were allowed above, so Latin words still part here; what falls away are the breaks
  // between Han letters and those after '-' or '/'.
  if (breaks == Breaks::AfterPauses) return IsPause(before);
  return IsHan(before) || IsHan(after) || before == '-' || before == '/';
}

// "<color=red>", "<a href=privacy>": what stands behind the sign, without quotes
std::string_view ValueOf(std::string_view mark) {
  std::string_view value = mark.substr(mark.find('=') + 1);
  if (value.size() > 1 && (value.front() == '"' || value.front() == '\''))
    value = value.substr(1, value.size() - 2);
  return value;
}

// "a<color=red>b</color>c" leaves "abc" with changes at byte 1 (color 0) and at byte 2 (back to
// -1). The stack holds the state to return to, whichever kind of mark is closed.
void TakeMarks(const std::string& text, Paragraph& result, std::vector<Change>& changes) {
  std::vector<Change> open{{0, -1, -1}};
  const std::string_view all = text;
  for (size_t at = 0; at < text.size();) {
    const size_t end = text[at] == '<' ? all.find('>', at) : all.npos;
    const std::string_view mark = end == all.npos ? "" : all.substr(at + 1, end - at - 1);
    Change next = open.back();
    if (mark.starts_with("color=")) {
      next.color = int16_t(result.palette.size());
      result.palette.push_back(ColorFrom(ValueOf(mark)));
      open.push_back(next);
    } else if (mark.starts_with("a href=")) {
      next.color = int16_t(result.palette.size());
      result.palette.push_back(kLinkColor);
      next.link = int16_t(result.links.size());
      result.links.emplace_back(ValueOf(mark));
      open.push_back(next);
    } else if (mark == "/color" || mark == "/a") {
      // The bottom entry stays, so back() has something to give, and a closing mark too many is
      // swallowed.
      if (open.size() > 1) open.pop_back();
    } else {
      result.plain += text[at++];
      continue;
    }
    changes.push_back({result.plain.size(), open.back().color, open.back().link});
    at = end + 1;
  }
}

Paragraph Read(const std::string& text, const TextLook& look) {
  Paragraph result;
  std::vector<Change> changes;
  if (look.rich)
    TakeMarks(Readable(text), result, changes);
  else
    result.plain = Readable(text);
  result.glyphs = letters::Shape(result.plain, look.weight);
  size_t next = 0;
  Change mark{0, -1, -1};
  for (letters::Glyph& glyph : result.glyphs) {
    while (next < changes.size() && changes[next].at <= glyph.from) mark = changes[next++];
    result.marks.push_back(mark);
    // The glyph of a line end stays in the list, as Break looks for it, but takes no room.
    if (result.plain[glyph.from] == '\n')
      glyph.advance = 0;
    else if (look.weight == letters::Weight::Black)
      glyph.advance -= kTightening;
  }
  return result;
}

// Breaks at line ends and, where a width is given (parts of the size), before words that pass it.
std::vector<Line> Break(const Paragraph& text, float width, bool* torn = nullptr,
                        Breaks breaks = Breaks::Anywhere) {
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
    if (i > from && MayBreak(before, c, breaks)) split = now;
    const float advance = text.glyphs[i].advance;
    // With width 5 and letters 1 wide, "abc def" overflows at 'e': the first line takes glyphs 0
    // to 3 with width 3, not counting its blank, and 'd' moves on with x = 5 - 4 = 1. A blank may
    // pass the edge, and i > from keeps at least one glyph on a line.
    if (width > 0 && now.x + advance > width + 0.001f && !IsBlank(c) && i > from) {
      if (split.glyph == from) {  // a word longer than the line
        split = now;
        if (torn) *torn = true;
      }
      lines.push_back({from, split.glyph, split.inked});
      from = split.glyph;
      // `inked` needs no shift: c is no blank here, so it is set anew below.
      now.x -= split.x;
      split = {from, 0, 0};
    }
    now.x += advance;
    if (!IsBlank(c)) now.inked = now.x;
    before = c;
  }
  // Pushed even when there are no glyphs, so the result has at least one line; LayOut reads
  // lines[0] unasked.
  lines.push_back({from, text.glyphs.size(), now.inked});
  return lines;
}

float Widest(const std::vector<Line>& lines) {
  float widest = 0;
  for (const Line& line : lines) widest = std::max(widest, line.width);
  return widest;
}

// Chinese and Japanese break after a comma if that takes no line more. Centred lines become as
// narrow as their number allows, so that no lonely word ends them.
std::vector<Line> Balance(const Paragraph& text, Align across, std::vector<Line> lines,
                          float width) {
  const float narrowest = across == Align::Middle ? 0.4f : 1;
  const size_t most = lines.size();
  for (const Breaks breaks : {Breaks::AfterPauses, Breaks::Anywhere}) {
    bool fits = false;
    // Narrows in steps of 4 % until a word tears or a line is added, and keeps the last lines that
    // worked. Text that is not centred gets at most one try for each kind of break, at full width.
    for (float part = 1; most > 1 && part >= narrowest; part -= 0.04f) {
      bool torn = false;
      std::vector<Line> narrow = Break(text, width * part, &torn, breaks);
      if (torn || narrow.size() > most) break;
      lines = std::move(narrow);
      fits = true;
    }
    if (fits) break;
  }
  return lines;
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
  // A text that is not to wrap comes here only when 60 % is still too wide, and then wraps from
  // that size on.
  for (float part = look.wrap ? 1 : kSmallest;; part -= 0.05f) {
    size = look.size * part;
    bool torn = false;
    std::vector<Line> lines = Break(text, box.x / size, &torn);
    const bool fits = !torn && lines.size() * look.lineHeight * size <= box.y + 1;
    // The 0.01 absorbs the rounding of the steps. Text that is merely too high stops at 60 %;
    // smaller sizes, down to 30 %, are tried only while a word would tear.
    if (fits || !look.fit || part < (torn ? kSmallestWord : kSmallest) + 0.01f)
      return torn ? lines : Balance(text, look.across, lines, box.x / size);
  }
}

float Offset(Align align, float room) {
  return align == Align::Start ? 0 : align == Align::Middle ? room / 2 : room;
}

}  // namespace

std::string Readable(std::string_view text) {
  std::string result;
  for (size_t at = 0, next = 0; at < text.size(); at = next) {
    do next++;
    while (next < text.size() && (text[next] & 0xC0) == 0x80);
    const char32_t c = CharacterAt(text, at);
    // Of "\r\n" the '\r' is dropped and the '\n' makes the line end, so that the pair counts once.
    const bool isHalf = c == '\r' && next < text.size() && text[next] == '\n';
    if (c == '\n' || (c == '\r' && !isHalf) || c == 0x2028 || c == 0x2029)
      result += '\n';
    else if (c == '\t')
      result += ' ';
    else if (c < 0x7F ? c >= 0x20 : !IsInvisible(c) && letters::HasPicture(c))
      result += text.substr(at, next - at);
  }
  return result;
}

TextLayout LayOut(const std::string& text, const TextLook& look, vec2 box) {
  TextLayout result;
  Paragraph paragraph = Read(text, look);
  const std::vector<Line> lines = Fit(paragraph, look, box, result.size);
  const float pitch = look.lineHeight * result.size;
  result.lines = int(lines.size());
  result.extent = {Widest(lines) * result.size, lines.size() * pitch};
  // With a pitch of 40, two centred lines in a box 100 high start at 10, so their middles lie at
  // 30 and 70.
  float middle = Offset(look.down, box.y - result.extent.y) + pitch / 2;
  result.begin = {Offset(look.across, box.x - lines[0].width * result.size), middle};
  for (const Line& line : lines) {
    float x = Offset(look.across, box.x - line.width * result.size);
    for (size_t i = line.from; i < line.to; i++) {
      const letters::Glyph& glyph = paragraph.glyphs[i];
      const vec2 pen{x + glyph.dx * result.size,
                     middle + (letters::BaselineBelowMiddle(glyph.face) + glyph.dy) * result.size};
      result.letters.push_back({glyph, pen, paragraph.marks[i].color, paragraph.marks[i].link});
      x += glyph.advance * result.size;
    }
    middle += pitch;
  }
  result.plain = std::move(paragraph.plain);
  result.colors = std::move(paragraph.palette);
  result.links = std::move(paragraph.links);
  return result;
}

// Takes back the shifts of the pen, so that letters from different faces on one line end at the
// same y, the middle of the line. LinesOf relies on this to tell lines apart.
vec2 TextLayout::EndOf(const Letter& letter) const {
  const letters::Glyph& glyph = letter.glyph;
  return letter.pen + size * vec2(glyph.advance - glyph.dx,
                                  -glyph.dy - letters::BaselineBelowMiddle(glyph.face));
}

vec2 TextLayout::CursorAt(size_t byte) const {
  vec2 cursor = begin;
  for (const Letter& letter : letters)
    if (letter.glyph.from < byte) cursor = EndOf(letter);
  return cursor;
}

size_t TextLayout::ByteAt(vec2 point) const {
  // Distance in height counts ten times: a place 30 units aside on the same line (30) beats one
  // straight above by 5 units (50).
  constexpr vec2 kLinesFirst{1, 10};
  size_t nearest = 0;
  float distance = glm::length((point - begin) * kLinesFirst);
  for (size_t i = 0; i < letters.size(); i++) {
    const float other = glm::length((point - EndOf(letters[i])) * kLinesFirst);
    if (other >= distance) continue;
    distance = other;
    nearest = i + 1 < letters.size() ? letters[i + 1].glyph.from : plain.size();
  }
  return nearest;
}

std::vector<std::pair<vec2, vec2>> TextLayout::LinesOf(size_t from, size_t to) const {
  std::vector<std::pair<vec2, vec2>> result;
  for (const Letter& letter : letters) {
    if (letter.glyph.from < from || letter.glyph.from >= to) continue;
    const vec2 end = EndOf(letter), start = end - vec2(letter.glyph.advance * size, 0);
    // Ends more than 1 unit apart in height belong to different lines, so each line that is
    // touched gets a stretch of its own.
    if (result.empty() || std::abs(result.back().second.y - end.y) > 1)
      result.emplace_back(start, end);
    else
      result.back().second = end;
  }
  return result;
}

vec2 PreferredSize(const std::string& text, const TextLook& look) {
  // Width 0 breaks at line ends only, and no box shrinks the size.
  const std::vector<Line> lines = Break(Read(text, look), 0);
  return {Widest(lines) * look.size, lines.size() * look.lineHeight * look.size};
}
