/*
 * Holds settings.json in memory as one JSON object and answers lookups from it. A change goes into
 * that object first, then the whole of it, with its checksum, goes to SaveFile. When the private
 * folder has changed, the next call reads that folder's file instead.
 */
#include "engine/platform/Settings.h"

#include "engine/platform/Files.h"
#include "engine/platform/ParseJson.h"
#include "engine/platform/SaveFiles.h"

namespace {
using Json = nlohmann::ordered_json;

constexpr const char* kFile = "settings.json";

// Read once for each private folder.
Json& Values() {
  static Json values;
  static std::filesystem::path source;
  if (const auto path = PrivateFolder() / kFile; source != path) {
    source = path;
    const auto text = ReadSaved(kFile);
    values = text ? ParseChecked(*text) : Json::object();
    // Whatever does not yield an object is handed to SetAside, and the settings start empty.
    if (!values.is_object()) {
      SetAside(path);
      values = Json::object();
    }
  }
  return values;
}

void Store(std::string_view key, Json value) {
  // A missing key is created here as null, which equals no number or text, so a first Set is saved
  // even for 0 or "".
  Json& stored = Values()[std::string(key)];
  if (stored == value) return;
  stored = std::move(value);
  SaveFile(kFile, WithChecksum(Values()));
}
}  // namespace

bool Settings::Has(std::string_view key) { return Values().contains(key); }

int32_t Settings::Int(std::string_view key, int32_t otherwise) {
  const auto found = Values().find(key);
  return found != Values().end() && found->is_number_integer() ? found->get<int32_t>() : otherwise;
}

std::string Settings::Text(std::string_view key, std::string_view otherwise) {
  const auto found = Values().find(key);
  return found != Values().end() && found->is_string() ? found->get<std::string>()
                                                       : std::string(otherwise);
}

void Settings::Set(std::string_view key, int32_t value) { Store(key, value); }
void Settings::Set(std::string_view key, std::string_view value) { Store(key, value); }

void Settings::Remove(std::string_view key) {
  if (Values().erase(std::string(key))) SaveFile(kFile, WithChecksum(Values()));
}
