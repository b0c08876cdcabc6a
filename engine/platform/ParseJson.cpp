#include "engine/platform/ParseJson.h"

using Json = nlohmann::ordered_json;

namespace {
constexpr int kDeepest = 100;  // our own records stay below 10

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
