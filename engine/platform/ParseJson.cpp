#include "engine/platform/ParseJson.h"

#include <fmt/format.h>

#include "engine/platform/Files.h"

using Json = nlohmann::ordered_json;

namespace {
constexpr int kDeepest = 100;  // our own records stay below 10
constexpr const char* kChecksum = "checksum";

bool NestsTooDeeply(std::string_view text) {
  int depth = 0;
  bool isQuoted = false;
  for (size_t i = 0; i < text.size(); i++) {
    const char c = text[i];
    if (c == '"') isQuoted = !isQuoted;
    if (isQuoted) {
      if (c == '\\') i++;
    } else if (c == '[' || c == '{') {
      if (++depth > kDeepest) return true;
    } else if (c == ']' || c == '}') {
      depth--;
    }
  }
  return false;
}

std::string Dump(const Json& object) {
  return object.dump(1, ' ', false, Json::error_handler_t::replace);
}

std::string ChecksumOf(const Json& object) {
  const std::string text = Dump(object);
  return fmt::format("{:016x}", Fingerprint(text.data(), text.size()));
}
}  // namespace

Json ParseJson(std::string_view text, std::string* error) {
  std::string problem = "nested too deeply";
  if (!NestsTooDeeply(text)) try {
      return Json::parse(text);
    } catch (const Json::exception& mistake) {
      problem = mistake.what();
    }
  if (error) *error = problem;
  return Json(Json::value_t::discarded);
}

std::string WithChecksum(Json object) {
  object.erase(kChecksum);  // of other values
  if (!object.empty()) object[kChecksum] = ChecksumOf(object);
  return Dump(object);
}

Json ParseChecked(std::string_view text) {
  Json object = ParseJson(text);
  if (!object.is_object()) return Json::value_t::discarded;
  const auto found = object.find(kChecksum);
  if (found == object.end()) return object;
  const Json checksum = *found;
  object.erase(found);
  return checksum == ChecksumOf(object) ? object : Json(Json::value_t::discarded);
}
