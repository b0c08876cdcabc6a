// Numbers in texts. They have a point, whatever decimal sign a library has chosen for the program.
#pragma once
#include <algorithm>
#include <charconv>
#include <optional>
#include <string_view>

constexpr std::string_view kBlanks = " \t\r\n";

// The one that a text begins with, and takes it off. A sign and blanks before it are allowed. None:
// anything else, or too large for the type.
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

// The same of a text that may go on; 0: it begins with none.
template <class Number>
Number LeadingNumber(std::string_view text) {
  return TakeNumber<Number>(text).value_or(0);
}

// Of a text that holds one number and nothing else but blanks, from a table, a server or the stored
// settings.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
  const auto number = TakeNumber<Number>(text);
  return text.find_first_not_of(kBlanks) == text.npos ? number : std::nullopt;
}
