// What was decided for this build: edition, channel, version, addresses and keys. They stand in
// content/build.json. A release's package brings release.json beside it, with real keys above all;
// the file that BOX_SQUAD_BUILD names replaces some for one start. packaging/settings.py reads from
// these calls which settings there are, so each names its own: Build::Flag("online").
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
