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
// The first example after these words of a page: what our docs have one type has to work.
inline std::string ExampleAfter(const std::string& words, const std::string& page) {
  const std::string text = ReadFile(ProjectPath(page)).value_or("");
  const size_t begin = text.find('\n', text.find("```", text.find(words))) + 1;
  return text.substr(begin, text.find("```", begin) - begin);
}
inline std::string FixtureContent() { return ProjectPath("tests/fixtures/content"); }
