// The settings of this build: edition, channel, version, addresses, keys. content/build.json has
// them all; release.json beside it, and then the file that BOX_SQUAD_BUILD names, replace some.
// packaging/settings.py searches the code for these calls, so the name is always written out in
// them: Build::Flag("online").
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace Build {
std::string Text(std::string_view name);  // a missing one is empty or 0, with one warning
int32_t Int(std::string_view name);
bool Flag(std::string_view name);
void Set(std::string_view name, std::string_view value);  // for tests, until Reset
void Set(std::string_view name, const char* value);
void Set(std::string_view name, int32_t value);
void Set(std::string_view name, bool value);
void Reset();
}  // namespace Build
