// Files of the project that are no content: fixtures and sources.
#pragma once
#include "engine/platform/Files.h"

inline std::filesystem::path ProjectPath(const std::filesystem::path& below) {
  return ContentPath().parent_path() / below;
}
// A street without enemies, to try heroes in; for drive::Load and trial::Enter.
inline constexpr const char* kQuietStreet = "../../tests/fixtures/QuietStreet";
inline std::string FixtureContent() { return ProjectPath("tests/fixtures/content"); }
