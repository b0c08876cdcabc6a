/*
 * Fills parameters into attribute text and reads text as words, numbers, vectors and colours. Word
 * pastes values in as text through Fill, while Number computes through Sum, whose position in the
 * text moves on as Terms calls Factors and Factors calls Atom. Both follow parameters whose values
 * name other parameters, down to the same depth. Mistakes are told through Complain, and reading
 * goes on with what could be read.
 */
#include "engine/content/Recipe.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "engine/content/Reading.h"
#include "engine/platform/ParseNumber.h"

namespace recipe {
namespace {

constexpr int kDeepest = 16;  // parameters that name each other: deeper means in a circle

// The cast matters: isalnum is undefined for a negative char, as UTF-8 text can hold.
bool IsNameLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// A sum such as $w*.5+(.1-$h), read from left to right.
class Sum {
 public:
  Sum(std::string_view text, const Parameters& parameters, int depth)
      : text_(text), parameters_(parameters), depth_(depth) {}

  float Read() {
    const float value = Terms();
    // Something left over means that the sum ended early: 2*3) is complained of but still gives 6.
    if (at_ < text_.size()) Complain("'{}' is not a number", text_);
    return value;
  }

 private:
  char Next() const { return at_ < text_.size() ? text_[at_] : '\0'; }

  float Terms() {
    // Products are read first, and equal signs from the left: 8-2*3-1 gives 1.
    float value = Factors();
    while (Next() == '+' || Next() == '-') {
      const bool plus = text_[at_++] == '+';
      const float other = Factors();
      value = plus ? value + other : value - other;
    }
    return value;
  }

  float Factors() {
    float value = Atom();
    while (Next() == '*' || Next() == '/') {
      const bool times = text_[at_++] == '*';
      const float other = Atom();
      value = times ? value * other : value / other;
    }
    return value;
  }

  float Atom() {
    if (Next() == '-') return at_++, -Atom();
    if (Next() == '(') {
      at_++;
      const float value = Terms();
      if (Next() == ')') at_++;
      return value;
    }
    if (Next() == '$') return Parameter();
    std::string_view rest = text_.substr(at_);
    const auto value = TakeNumber<float>(rest);
    if (!value) {
      Complain("'{}' is not a number", text_);
      // Goes to the end, so that Read doesn't complain again about the rest.
      at_ = text_.size();
      return 0;
    }
    at_ = text_.size() - rest.size();
    return *value;
  }

  float Parameter() {
    const size_t begin = ++at_;
    while (IsNameLetter(Next())) at_++;
    const std::string name(text_.substr(begin, at_ - begin));
    const auto found = parameters_.All().find(name);
    // Two parameters that name each other end here instead of calling without end.
    if (found == parameters_.All().end() || depth_ > kDeepest) {
      Complain("no parameter ${} for '{}'", name, text_);
      return 0;
    }
    // The value is a sum of its own, as if in parentheses: with h as 1+2, $h*2 gives 6.
    return Sum(found->second, parameters_, depth_ + 1).Read();
  }

  std::string_view text_;
  const Parameters& parameters_;
  int depth_;
  size_t at_ = 0;
};

std::string Fill(std::string_view text, const Parameters& parameters, int depth) {
  std::string result;
  for (size_t i = 0; i < text.size();) {
    if (text[i] != '$') {
      result += text[i++];
      continue;
    }
    // Braces end a name where letters or digits follow: with id 7, ${id}01 gives 701, while $id01
    // asks for a parameter id01.
    const bool braced = text.substr(i).starts_with("${");  // ${id}01
    i += braced ? 2 : 1;
    size_t end = i;
    while (end < text.size() && IsNameLetter(text[end])) end++;
    const auto found = parameters.All().find(std::string(text.substr(i, end - i)));
    if (found == parameters.All().end() || depth > kDeepest)
      Complain("no parameter ${} for '{}'", text.substr(i, end - i), text);
    else
      result += Fill(found->second, parameters, depth + 1);
    i = end + braced;
  }
  return result;
}

}  // namespace

std::string Parameters::Word(std::string_view text) const { return Fill(text, *this, 0); }
float Parameters::Number(std::string_view text) const { return Sum(text, *this, 0).Read(); }

std::vector<float> Parameters::Numbers(std::string_view text) const {
  std::vector<float> result;
  for (const std::string& word : Words(text)) result.push_back(Number(word));
  return result;
}

bool Parameters::Holds(std::string_view condition) const {
  const size_t sign = condition.find_first_of("<>=");
  if (sign == std::string_view::npos) {
    Complain("'{}' compares nothing: expected <, > or =", condition);
    return false;
  }
  // The left side is a parameter name without its $, the right side any sum, as in level>$max-1. A
  // space before the sign is left over in the left sum and complained of.
  const float left = Number("$" + std::string(condition.substr(0, sign)));
  const float right = Number(condition.substr(sign + 1));
  if (condition[sign] == '<') return left < right;
  if (condition[sign] == '>') return left > right;
  return left == right;
}

glm::vec3 Vector(const pugi::xml_node& node, const char* attribute, const Parameters& parameters,
                 glm::vec3 otherwise) {
  const std::vector<float> v = parameters.Numbers(node.attribute(attribute).value());
  if (v.empty()) return otherwise;
  // One number fills all three, so 2 gives (2, 2, 2); two numbers set x and y and keep the z of
  // otherwise.
  if (v.size() == 1) return glm::vec3(v[0]);
  return {v[0], v[1], v.size() > 2 ? v[2] : otherwise.z};
}

float Number(const pugi::xml_node& node, const char* attribute, const Parameters& parameters,
             float otherwise) {
  const std::vector<float> v = parameters.Numbers(node.attribute(attribute).value());
  return v.empty() ? otherwise : v[0];
}

glm::vec3 GroundPoint(const pugi::xml_node& node, const char* attribute,
                      const Parameters& parameters) {
  const std::vector<float> v = parameters.Numbers(node.attribute(attribute).value());
  // Two numbers are x and z: 3 5 gives (3, 0, 5). Other counts go through Vector, so a single
  // number fills the height too.
  if (v.size() == 2) return {v[0], 0, v[1]};
  return Vector(node, attribute, parameters, glm::vec3(0));
}

std::vector<std::string> Words(std::string_view text) {
  std::vector<std::string> result;
  const char* spaces = " \t\r\n";
  for (size_t i = text.find_first_not_of(spaces); i != std::string_view::npos;) {
    const size_t end = std::min(text.find_first_of(spaces, i), text.size());
    result.emplace_back(text.substr(i, end - i));
    i = text.find_first_not_of(spaces, end);
  }
  return result;
}

std::vector<std::string> Counted(const std::string& word) {
  int first, last, end = 0;
  // %n tells how far the pattern reached, so 1..3x stays a plain word.
  if (std::sscanf(word.c_str(), "%d..%d%n", &first, &last, &end) != 2 || size_t(end) < word.size())
    return {word};
  std::vector<std::string> result;
  // The width of the first number pads them all: 08..10 gives 08, 09, 10. Descending bounds give
  // an empty list.
  for (int i = first; i <= last; i++) result.push_back(fmt::format("{:0{}}", i, word.find("..")));
  return result;
}

glm::vec3 ColorFromHex(std::string_view text) {
  if (!text.empty() && text[0] == '#') text.remove_prefix(1);
  if (text.size() != 6 || text.find_first_not_of("0123456789abcdefABCDEF") != text.npos)
    Complain("'{}' is no colour: expected six hexadecimal digits", text);
  const unsigned value = std::strtoul(std::string(text).c_str(), nullptr, 16);
  // For example ff8000 holds 255, 128 and 0, which gives about (1, 0.502, 0).
  return glm::vec3((value >> 16) & 255, (value >> 8) & 255, value & 255) / 255.f;
}

Color ColorOf(std::string_view text) {
  const Color color = ColorFrom(text);
  // All zeros counts as unreadable, unless the text is empty or asks for just that.
  if (color == Color{0, 0, 0, 0} && !text.empty() && text != "clear" && text != "#00000000")
    Complain("'{}' is no colour: expected #RRGGBB, #RRGGBBAA or a name", text);
  return color;
}

}  // namespace recipe
