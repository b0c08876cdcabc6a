/*
 * Turns the string of a text component into placed letters and paints them, with the marks and the
 * cursor of typing. Where a translator is set, a string that begins with '@' is translated first;
 * words, look and box size then go to one cached layout, which drawing, cursor and link lookups
 * share. Points on the canvas become layout coordinates, whose y runs down from the top edge,
 * before letters are searched. The layout is handed out by reference into the cache, so it holds
 * only until other words, another look or another size are laid out.
 */
#include "engine/ui/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/content/Words.h"
#include "engine/object/Register.h"
#include "engine/platform/ParseNumber.h"
#include "engine/time/Tween.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Sprite.h"

REGISTER(Text, Graphic)
WORDS(Text, across, "left middle right")
WORDS(Text, down, "top middle bottom")
REGISTER(LinkImageText, Touchable)

namespace {
constexpr Color kInk{0.075f, 0.125f, 0.173f, 1};
constexpr float kThinnest = 3;                                    // outline of letters on the wall
constexpr float kCounts = 0.45f, kUnseen = 0.4f, kFrames = 0.1f;  // seconds
constexpr float kSettles = 0.2f;
constexpr float kCursor = 4;     // units wide
constexpr float kBlinks = .53f;  // seconds
constexpr Color kSelected{0.25f, 0.55f, 0.95f, 0.8f};

// Letters drop in from above, one after the other.
TextLayout Fallen(TextLayout layout, float seconds) {
  constexpr float kApart = 0.06f, kEach = 0.34f;
  // Letter i starts at i * 0.06 s, so after 0.2 s ceil(3.33) = 4 letters are there, the last of
  // them 0.02 s into its drop. The rest are cut off, not moved.
  const auto begun =
      std::min(layout.letters.size(), static_cast<size_t>(std::ceil(seconds / kApart)));
  layout.letters.resize(begun);
  for (size_t i = 0; i < begun; i++)
    layout.letters[i].pen.y -=
        (1 - Eased(OutBounce, Clamp01((seconds - static_cast<float>(i) * kApart) / kEach))) * 1.6f *
        layout.size;
  return layout;
}

// Only the key of a text takes memory to read.
const std::string& Said(const std::string& text, std::string& translated) {
  if (!Text::translate || !text.starts_with('@')) return text;
  return translated = Text::translate(text.substr(1));
}

struct Amount {       // "1.25K"
  size_t length = 0;  // of its letters
  int decimals = 0;
  double value = 0, unit = 1;
};
// "1.25K" gives length 5, decimals 2, unit 1000 and value 1250: the value has its unit multiplied
// in, so that amounts of different units can be compared and counted between.
Amount AmountAt(const std::string& text, size_t at) {
  const size_t end = std::min(text.find_first_not_of("0123456789.", at), text.size());
  const std::string letters = text.substr(at, end - at);
  const size_t point = letters.find('.');
  Amount amount{letters.size(), point == letters.npos ? 0 : int(letters.size() - point - 1),
                LeadingNumber<double>(letters)};
  constexpr std::string_view kUnits = "KMBT";
  if (const size_t unit = end < text.size() ? kUnits.find(text[end]) : kUnits.npos;
      unit != kUnits.npos)
    amount.length++, amount.unit = std::pow(1e3, unit + 1), amount.value *= amount.unit;
  return amount;
}

// Only letters are dropped; the pens of the others were set with the whole text, so they do not
// move as more of it appears.
TextLayout Beginning(TextLayout layout, size_t bytes) {
  std::erase_if(layout.letters, [bytes](const auto& letter) { return letter.glyph.from >= bytes; });
  return layout;
}
}  // namespace

struct Text::Cache {  // nothing about a text costs as much as shaping it
  struct {
    std::string from, to, now;
    // With a clock that starts at 0 the last drawing seems at least a second ago, more than
    // kUnseen, so a text drawn for the first time does not count up.
    double began = 0, drawn = -1;
  } count;
  struct {
    std::string words;
    TextLook look;
    vec2 size{-1};
    TextLayout layout;
  } laidOut;
  struct {
    std::string words;
    TextLook look;
    float width = 0;
  } measured;
};

Text::Text() {
  // A negative red is the sign for this; alpha stays a real value and still fades the text.
  color = {-1, -1, -1, 1};  // what suits the surface
  takesTouches = false;
}
Text::~Text() = default;

void Text::Loaded() {
  if (icon.empty()) return;
  text = letters::Icon(icon) + (text.empty() ? "" : " ") + text;
  icon.clear();
}

TextLook Text::Look() const {
  TextLook look;
  look.weight = bold ? letters::Weight::Bold : letters::Weight::Black;
  look.size = fontSize;
  look.lineHeight *= lineSpacing;
  look.across = across, look.down = down;
  look.wrap = wrap;
  look.rich = richText;
  return look;
}

const TextLayout& Text::LaidOut(vec2 size) const {
  std::string made;
  // With letters to come, lines are broken for the full text. `made` may die on return, since the
  // cache keeps its own copy of the words.
  return LaidOut(toCome.empty() ? Said(text, made) : made = Words() + toCome, size);
}

const TextLayout& Text::LaidOut(const std::string& words, vec2 size) const {
  const TextLook look = Look();
  if (!cache_) cache_ = std::make_unique<Cache>();
  auto& last = cache_->laidOut;
  if (last.words != words || last.look != look || last.size != size)
    last = {words, look, size, LayOut(words, look, size)};
  return last.layout;
}

float Text::PreferredWidth() const {
  const TextLook look = Look();
  std::string made;
  const std::string& words = Said(text, made);
  if (!cache_) cache_ = std::make_unique<Cache>();
  auto& last = cache_->measured;
  if (last.words != words || last.look != look) last = {words, look, PreferredSize(words, look).x};
  return last.width;
}

// A box without width makes Fit leave out all shrinking and wrapping; only the text freed of its
// marks is wanted here.
std::string Text::Shown() const { return LayOut(Words(), Look(), vec2(0)).plain; }

vec2 Text::InLayout(vec2 canvasPoint) const {
  const Rect& rect = RectOf(*object);
  const vec2 local = vec2(object->ToLocal(vec3(canvasPoint, object->Position().z))) - rect.Low();
  // The canvas counts upwards, the layout downwards: a point 80 above the lower edge of a box 100
  // high is at y 20 in the layout.
  return {local.x, rect.size.y - local.y};
}

size_t Text::ByteAt(vec2 canvasPoint) const {
  return LaidOut(RectOf(*object).size).ByteAt(InLayout(canvasPoint));
}

vec4 Text::CursorBox() const {
  const Rect& rect = RectOf(*object);
  const TextLayout& layout = LaidOut(rect.size);
  const vec2 cursor = layout.CursorAt(typing ? typing->cursor : 0), size{kCursor, layout.size};
  const vec2 low = rect.Low() + vec2(cursor.x, rect.size.y - cursor.y) - size / 2.f;
  return {vec2(object->ToWorld(vec3(low, 0))), size * vec2(object->WorldScale())};
}

std::string Text::LinkAt(vec2 canvasPoint) const {
  const vec2 point = InLayout(canvasPoint);
  const TextLayout& layout = LaidOut(RectOf(*object).size);
  for (const TextLayout::Letter& letter : layout.letters) {
    // The zone of a letter reaches from one size above its pen to 0.3 below: at size 30, from 30
    // units above to 9 below.
    const vec2 from = point - letter.pen + vec2(0, layout.size);  // from above the letter
    if (letter.link >= 0 && from.x >= 0 && from.x <= letter.glyph.advance * layout.size &&
        from.y >= 0 && from.y <= 1.3f * layout.size)
      return layout.links[size_t(letter.link)];
  }
  return {};
}

void LinkImageText::Clicked(const Pointer& pointer) {
  const Text* text = Get<Text>();
  const std::string keyword = text ? text->LinkAt(pointer.position) : "";
  if (!keyword.empty()) linkClicked(keyword);
}

Color Text::ShownColor() const { return color.r < 0 ? Color{1, 1, 1, color.a} : color; }

// From "950" to "1.25K" at half the way: (950 + 300 * 0.5) / 1000 with the two decimals and the
// letter of the new text gives "1.10K".
std::string Text::Between(const std::string& from, const std::string& to, double part) {
  const auto isDigit = [](char letter) { return letter >= '0' && letter <= '9'; };
  std::string now;
  size_t a = 0, b = 0;
  while (a < from.size() && b < to.size()) {
    if (!isDigit(from[a]) || !isDigit(to[b])) {
      if (from[a] != to[b]) return to;
      now += to[b];
      a++, b++;
      continue;
    }
    const Amount old = AmountAt(from, a), next = AmountAt(to, b);
    if (old.value == next.value)
      now += to.substr(b, next.length);
    else
      now += fmt::format("{:.{}f}", (old.value + (next.value - old.value) * part) / next.unit,
                         next.decimals) +
             (next.unit > 1 ? to.substr(b + next.length - 1, 1) : "");
    a += old.length, b += next.length;
  }
  return a == from.size() && b == to.size() ? now : to;
}

// What was hidden, and what somebody else counts frame by frame, is there at once.
const std::string& Text::Counted() {
  if (!cache_) cache_ = std::make_unique<Cache>();
  auto& count = cache_->count;
  const double now = Time::unscaledNow;
  if (text != count.to) {
    // A text that last changed within 0.1 s counts as driven from outside: `from` becomes the new
    // text itself, which then shows without counting. This has to be read before `drawn` is set
    // below.
    const bool isSeen = now - count.drawn < kUnseen && now - count.began > kFrames;
    count.from = isSeen ? count.now : text;
    count.to = text;
    count.began = now;
  }
  count.drawn = now;
  const auto part = static_cast<float>((now - count.began) / kCounts);
  return count.now = part < 1 ? Between(count.from, text, Eased(OutQuadratic, part)) : text;
}

void Text::DrawMarked(Painter& painter, const Place& place, const TextLayout& layout, Color color,
                      float alpha) const {
  // The stretches from LinesOf lie at half the height of their line: a composed part gets a bar of
  // 4 units that starts half a size below that, a selection a box of 1.1 sizes centred on it.
  const float height = typing->isComposed ? kCursor : 1.1f * layout.size,
              down = typing->isComposed ? 0.5f * layout.size : -height / 2;
  if (!typing->isComposed) color = kSelected;
  for (const auto& [from, to] : layout.LinesOf(typing->from, typing->to))
    painter.Box(place.Moved(from + vec2(0, down)), {to.x - from.x, height},
                {.top = color, .bottom = color}, alpha);
}

void Text::DrawCursor(Painter& painter, const Place& place, const TextLayout& layout, Color color,
                      float alpha) const {
  // Visible in the first 0.53 s of every 1.06 s after `since`; setting that to now shows the
  // cursor at once.
  if (std::fmod(Time::unscaledNow - typing->since, 2 * kBlinks) >= kBlinks) return;
  const vec2 size{kCursor, 1.1f * layout.size};
  painter.Box(place.Moved(layout.CursorAt(typing->cursor) - size / 2.f), size,
              {.top = color, .bottom = color}, alpha);
}

void Text::Draw(Painter& painter, const Place& place, vec2 size, const Context& context) {
  // An empty text goes on while somebody types, as its cursor still has to show.
  if (text.empty() && !typing) return;
  const TextLayout& layout = counts ? LaidOut(Counted(), size) : LaidOut(size);
  TextInk ink{ShownColor()};
  if (const LetterColors* surface = context.surface) {
    if (color.r < 0) ink.fill = {surface->fill.r, surface->fill.g, surface->fill.b, color.a};
    ink.line = surface->line;
    ink.outline = surface->outline * layout.size;
  } else if (!bold) {  // on the wall or a picture
    ink.line = kInk;
    ink.outline = std::max(0.09f * layout.size, kThinnest);
  }
  if (outline.a > 0) ink.line = outline;
  if (outlineWidth >= 0) ink.outline = outlineWidth;
  ink.drop = ink.outline * 0.9f;
  ink.line.a *= ink.fill.a;  // letters fade as a whole
  // The first picture has no earlier place to compare with and counts as standing still. After a
  // move `rest` climbs from 0 to 1 in 0.2 s.
  if (seenAt_.value_or(place.origin) != place.origin) moved_ = Time::unscaledNow;
  seenAt_ = place.origin;
  const float rest = Clamp01(float(Time::unscaledNow - moved_) / kSettles);
  if (!toCome.empty())
    return painter.Text(place, Beginning(layout, Shown().size()), ink, context.alpha, rest);
  // Marks go under the letters, the cursor over them.
  if (typing) DrawMarked(painter, place, layout, ink.fill, context.alpha);
  painter.Text(place, fall < 0 ? layout : Fallen(layout, fall), ink, context.alpha, rest);
  if (typing) DrawCursor(painter, place, layout, ink.fill, context.alpha);
}
