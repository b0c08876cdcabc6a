/*
 * Reads the small notations inside recipe words: lists, note names and curves over time. A Curve
 * turns its text into points once and rolls its random spreads then; At only looks between the
 * points, so one curve gives the same answer however often it is asked.
 */
#include "engine/audio/bake/Text.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "engine/platform/ParseNumber.h"

namespace bake {
namespace {

bool IsBlank(char c) { return std::isspace(static_cast<unsigned char>(c)); }

// The number behind a sign: 60 for '@' in "220@60".
double Behind(char sign, const std::string& word, double otherwise) {
  const size_t place = word.find(sign);
  return place == std::string::npos
             ? otherwise
             : LeadingNumber<double>(std::string_view(word).substr(place + 1));
}

double ValueOf(const std::string& word) {
  // "a4" is key 69 and gives 440 Hz; "220~5@60" is cut to "220", which is no key but a plain
  // number.
  const std::string plain = word.substr(0, word.find_first_of("~@"));
  const auto key = KeyOf(plain);
  return key ? 440 * std::exp2((*key - 69) / 12.) : LeadingNumber<double>(plain);
}

}  // namespace

std::vector<std::string> Split(const std::string& text, char by) {
  std::vector<std::string> parts(1);
  int depth = 0;
  for (const char c : text) {
    // Nothing is split inside brackets: "[c4 e4] g4" by blanks gives two parts.
    depth += (c == '[') - (c == ']');
    if (depth == 0 && (c == by || (by == ' ' && IsBlank(c))))
      parts.emplace_back();
    else
      parts.back() += c;
  }
  std::erase_if(parts, [](const std::string& part) {
    return std::all_of(part.begin(), part.end(), IsBlank);
  });
  return parts;
}

std::optional<int> KeyOf(const std::string& name) {
  // The place in this string is the number of semitones above c, with gaps for the black keys:
  // "a4" is 9 + 12 * 5 = 69.
  static const std::string tones = "c d ef g a b";
  if (name.size() < 2 || name[0] == ' ' || !std::isdigit(static_cast<unsigned char>(name.back())))
    return {};
  const size_t tone = tones.find(name[0]);
  if (tone == std::string::npos) return {};
  const int sharp = name[1] == '#', flat = name.size() > 2 && name[1] == 'b';
  return int(tone) + sharp - flat + 12 * (name.back() - '0' + 1);
}

Curve::Curve(const std::string& text, double length, Dice& dice) {
  for (size_t at = 0, end; at < text.size(); at = end + 1) {
    end = std::min(text.find_first_of("> ", at), text.size());
    if (end == at) continue;
    const std::string word = text.substr(at, end - at);
    const double spread = Behind('~', word, 0);
    const double off = spread ? spread / 100 * dice.Roll() : 0;
    // A time of -1 means none was given; it is filled in below.
    points_.push_back(
        {Behind('@', word, -1), ValueOf(word) * (1 + off), at > 0 && text[at - 1] == '>'});
  }
  if (points_.empty()) points_.push_back({0, 0, false});

  // Points without a time share the length evenly: steps last, glides arrive.
  const bool steps = text.find(' ') != std::string::npos;
  // Over 100 ms, "1>2>3" puts its points at 0, 50 and 100, but "1 2" at 0 and 50. At least 1, as a
  // lone point would divide 0 by 0.
  const double shares = std::max<double>(1, points_.size() - (steps ? 0 : 1));
  for (size_t i = 0; i < points_.size(); ++i)
    if (points_[i].ms < 0) points_[i].ms = length * i / shares;
}

double Curve::At(double ms) const {
  // Points have to stand in order of time, since the search stops at the first one still to come.
  size_t next = 1;
  while (next < points_.size() && points_[next].ms <= ms) ++next;
  const Point& from = points_[next - 1];
  if (next == points_.size() || !points_[next].glide) return from.value;
  const Point& to = points_[next];
  const double part = std::clamp((ms - from.ms) / (to.ms - from.ms), 0., 1.);
  // Halfway from 100 to 400 is thus 200, not 250. With a 0 at either end there is no ratio, and
  // the way is a straight line.
  const bool ratio = from.value > 0 && to.value > 0;  // pitches glide evenly for the ear
  return ratio ? from.value * std::pow(to.value / from.value, part)
               : from.value + (to.value - from.value) * part;
}

}  // namespace bake
