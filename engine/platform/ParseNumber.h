// A text that holds one number and nothing else, from a table, a server or the stored settings.
#pragma once
#include <charconv>
#include <optional>
#include <string_view>

// A sign and blanks around it are allowed. None: anything else, or too large for the type.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n";
  const size_t first = text.find_first_not_of(kBlanks);
  if (first == text.npos) return std::nullopt;
  text = text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  Number number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}
