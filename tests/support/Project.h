// Files of the project that are no content: fixtures and sources.
#pragma once
#include <string>

#include "engine/platform/Files.h"

inline std::filesystem::path ProjectPath(const std::filesystem::path& below) {
  return ContentPath().parent_path() / below;
}
// As one word of a shell's command: people have folders like "Tom's Games".
inline std::string Quoted(const std::string& path) {
  std::string quoted = "'";
  for (const char letter : path) quoted += letter == '\'' ? "'\\''" : std::string(1, letter);
  return quoted + "'";
}
inline std::string FixtureContent() { return ProjectPath("tests/fixtures/content"); }
