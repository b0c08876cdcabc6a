// Reads numbers from texts. Unlike strtod it always expects a decimal point: a library may have set
// a locale with commas.
#pragma once
#include <algorithm>
#include <charconv>
#include <optional>
#include <string_view>

constexpr std::string_view kBlanks = " \t\r\n";

// The number at the start of `text`, which is then cut off. Blanks and a sign may stand before it.
// None, and `text` stays as it is: there is no number, or it is too large for the type.
template <class Number>
std::optional<Number> TakeNumber(std::string_view& text) {
  std::string_view rest = text.substr(std::min(text.find_first_not_of(kBlanks), text.size()));
  if (rest.starts_with('+') && !rest.starts_with("+-")) rest.remove_prefix(1);
  Number number{};
  const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
  if (error != std::errc()) return std::nullopt;
  text = rest.substr(size_t(end - rest.data()));
  return number;
}

// The number at the start, whatever follows: 12 of "12px". 0: there is none.
template <class Number>
Number LeadingNumber(std::string_view text) {
  return TakeNumber<Number>(text).value_or(0);
}

// The whole text as a number, blanks around it allowed. None: it is anything else.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
  const auto number = TakeNumber<Number>(text);
  return text.find_first_not_of(kBlanks) == text.npos ? number : std::nullopt;
}
