/*
 * Keeps one table of what was read, by type and path, and calls the reader at a path's first
 * request; a failed read stays in it as null.
 */
#include "engine/content/Load.h"

#include <map>
#include <utility>

#include "engine/platform/Log.h"

void ReportMissing(const std::string& path, const char* what) {
  const std::string name = what;  // "... [with T = Sprite; ...]"
  const size_t start = name.find("T = ");
  const std::string type =
      start == name.npos ? "resource"
                         : name.substr(start + 4, name.find_first_of(";]", start) - start - 4);
  Warn(path, "there is no such {}", type);
}

const void* LoadOnce(const void* type, const std::string& path,
                     const void* (*read)(const std::string&), const char* what) {
  static auto& loaded = *new std::map<std::pair<const void*, std::string>, const void*>;
  const auto [place, isNew] = loaded.try_emplace({type, path});
  if (isNew) {
    // The entry exists before the read. Map iterators survive the inserts of nested loads, so
    // place still holds afterwards.
    place->second = read(path);  // may load others
    if (!place->second) ReportMissing(path, what);
  }
  return place->second;
}
