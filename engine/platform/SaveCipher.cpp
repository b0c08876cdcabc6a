#include "engine/platform/SaveCipher.h"

#include <algorithm>
#include <iterator>
#include <sstream>
#include <vector>

#include "engine/platform/Ciphers.h"

namespace {
constexpr size_t kBlock = 16;  // bytes that are enciphered together

std::vector<std::string> Keys() {
  std::istringstream keys(Build::Text("saveKey") + " " + Build::Text("earlierSaveKeys"));
  return {std::istream_iterator<std::string>(keys), {}};
}

// JSON has 16 such characters in a row: the names of its fields.
bool HasReadableBlock(const std::string& bytes, const std::string& key) {
  const std::string padding = EncryptAes("", key).value_or("");
  const std::string text = DecryptAes(bytes + padding, key).value_or("");
  for (size_t at = 0; at + kBlock <= text.size(); at += kBlock)
    if (std::all_of(&text[at], &text[at + kBlock], [](char c) { return c >= ' ' && c <= '~'; }))
      return true;
  return false;
}
}  // namespace

std::optional<std::string> EncipherSave(std::string_view text, const std::string& key) {
  const auto bytes = EncryptAes(text, key);
  return bytes ? std::optional(ToBase64(*bytes)) : std::nullopt;
}

std::optional<std::string> DecipherSave(std::string_view saved) {
  for (const std::string& key : Keys())
    if (auto text = DecipherSave(saved, key)) return text;
  return std::nullopt;
}

std::optional<std::string> DecipherSave(std::string_view saved, const std::string& key) {
  const auto bytes = FromBase64(saved);
  auto text = bytes ? DecryptAes(*bytes, key) : std::nullopt;
  return text && IsUtf8(*text) ? text : std::nullopt;
}

bool HasUnknownKey(std::string_view saved) {
  constexpr size_t kEnough = 4 * kBlock;  // more than a spoilt byte or two can make unreadable
  const auto bytes = FromBase64(saved);
  return bytes && bytes->size() >= kEnough && bytes->size() % kBlock == 0 &&
         std::ranges::none_of(
             Keys(), [&](const std::string& key) { return HasReadableBlock(*bytes, key); });
}
