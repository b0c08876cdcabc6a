#include <gtest/gtest.h>

#include <regex>

#include "tests/support/Project.h"

// Who stands below can be read and changed without who stands above: docs/architecture.md.
TEST(Layers, IncludeOnlyWhatLiesBelowThem) {
  const std::pair<std::string, std::string> layers[] = {
      {"engine", "engine/"},
      {"game/foundation", "engine/|game/foundation/"},
      {"game", "engine/|game/"},
  };
  for (const auto& [folder, below] : layers) {
    const std::regex above("#include \"(?!" + below + ")[^\"]*");
    for (const auto& file : std::filesystem::recursive_directory_iterator(ProjectPath(folder))) {
      if (!file.is_regular_file()) continue;
      const std::string text = ReadFile(file.path()).value();
      std::smatch found;
      EXPECT_FALSE(std::regex_search(text, found, above)) << file.path() << ": " << found.str();
    }
  }
}
