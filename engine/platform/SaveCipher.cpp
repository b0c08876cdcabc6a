#include "engine/platform/SaveCipher.h"

#include <sstream>

#include "engine/platform/Ciphers.h"

std::optional<std::string> EncipherSave(std::string_view text, const std::string& key) {
  const auto bytes = EncryptAes(text, key);
  return bytes ? std::optional(ToBase64(*bytes)) : std::nullopt;
}

std::optional<std::string> DecipherSave(std::string_view saved) {
  std::istringstream keys(Build::Text("saveKey") + " " + Build::Text("earlierSaveKeys"));
  for (std::string key; keys >> key;)
    if (auto text = DecipherSave(saved, key)) return text;
  return std::nullopt;
}

std::optional<std::string> DecipherSave(std::string_view saved, const std::string& key) {
  const auto bytes = FromBase64(saved);
  auto text = bytes ? DecryptAes(*bytes, key) : std::nullopt;
  return text && IsUtf8(*text) ? text : std::nullopt;
}
