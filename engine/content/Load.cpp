#include "engine/content/Load.h"

#include "engine/platform/Log.h"

void ReportMissing(const std::string& path, const char* what) {
  const std::string name = what;  // "... [with T = Sprite; ...]"
  const size_t start = name.find("T = ");
  const std::string type =
      start == name.npos ? "resource"
                         : name.substr(start + 4, name.find_first_of(";]", start) - start - 4);
  Warn(path, "there is no such {}", type);
}
