// Keys of a release in a folder of its own, made as docs/release.md says.
#pragma once
#include <string>

#include "engine/content/Json.h"
#include "tests/support/Project.h"
#include "tests/support/Shell.h"

// The public half of the one that signs updates.
inline std::string MakeReleaseKeys(const std::filesystem::path& folder) {
  const std::filesystem::path settings = folder / "content/build.json";
  std::filesystem::create_directories(settings.parent_path());
  Shell("cd " + Quoted(folder) + " && sed 's/\"updateKey\": .*/\"updateKey\": \"\",/' " +
        Quoted(ContentPath("build.json")) + " >content/build.json\n" +
        ExampleAfter("The first release makes", "docs/release.md"));
  return JsonNode::Parse(*ReadFile(settings))["updateKey"].Text();
}
