/*
 * Reads the build's settings from up to three JSON files into one object at the first question and
 * answers from it by name. Later files win over earlier ones, and `Set` writes into the same
 * object until `Reset` reads the files anew.
 */
#include "engine/platform/Build.h"

#include <cstdlib>
#include <set>

#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/ParseJson.h"

namespace {
using Json = nlohmann::ordered_json;

void Merge(Json& values, const std::filesystem::path& path) {
  std::string problem = "no readable build settings";
  // An unreadable file becomes a JSON null, which is no object, so it ends in the error below and
  // leaves the values as they were.
  const Json more = ParseJson(ReadFile(path).value_or("null"), &problem);
  if (more.is_object())
    values.update(more);
  else
    Error(path.string(), "{}", problem);
}

Json Read() {
  Json values = Json::object();
  Merge(values, ContentPath("build.json"));
  if (const auto release = ContentPath("release.json"); std::filesystem::exists(release))
    Merge(values, release);
  // A variable that is set but empty counts as not set.
  if (const char* own = std::getenv("BOX_SQUAD_BUILD"); own && *own) Merge(values, own);
  return values;
}

Json& BuildValues() {
  static Json values = Read();
  return values;
}

template <class T>
T Find(std::string_view name) {
  const auto found = BuildValues().find(name);
  if (found != BuildValues().end()) try {
      return found->get<T>();
    } catch (const Json::exception&) {
    }
  // A value of the wrong kind lands here too. Each type T has its own set, so a name is reported
  // once for each kind it is asked as.
  static std::set<std::string, std::less<>> reported;
  if (reported.emplace(name).second) Warn("build.json", "'{}' is missing or of another kind", name);
  return T();
}
}  // namespace

std::string Build::Text(std::string_view name) { return Find<std::string>(name); }
int32_t Build::Int(std::string_view name) { return Find<int32_t>(name); }
bool Build::Flag(std::string_view name) { return Find<bool>(name); }
void Build::Set(std::string_view name, std::string_view value) {
  BuildValues()[std::string(name)] = value;
}
void Build::Set(std::string_view name, int32_t value) { BuildValues()[std::string(name)] = value; }
void Build::Set(std::string_view name, const char* value) { Set(name, std::string_view(value)); }
void Build::Set(std::string_view name, bool value) { BuildValues()[std::string(name)] = value; }
void Build::Reset() { BuildValues() = Read(); }
