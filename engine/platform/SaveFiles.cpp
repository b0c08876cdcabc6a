// Each new text is written beside its file. Then a list of their names is written, and from that
// moment they count: whoever finds the list, now or after a sudden end, moves them into place.
#include "engine/platform/SaveFiles.h"

#include <map>
#include <sstream>
#include <utility>
#include <vector>

#include "engine/platform/AtQuit.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"

namespace {
namespace fs = std::filesystem;
using Texts = std::map<std::string, std::string>;  // by the name of the file

int depth = 0;  // of SavesTogether
bool hasNews = false, failing = false;
std::vector<std::function<void()>> afterSaving;

fs::path ListPath() { return PrivateFolder() / "saving"; }
fs::path Beside(const fs::path& path) { return path.native() + ".next"; }

Texts& Unwritten() {
  static Texts texts;
  static fs::path folder;
  if (std::exchange(folder, PrivateFolder()) != PrivateFolder()) texts.clear();
  return texts;
}

bool MoveListedIntoPlace() {
  const auto list = ReadFile(ListPath());
  if (!list) return true;
  bool allMoved = true;
  std::error_code error;
  std::istringstream names(*list);
  for (std::string name; std::getline(names, name);) {
    const fs::path path = PrivateFolder() / fs::path(name).filename();
    fs::rename(Beside(path), path, error);
    if (!error || error == std::errc::no_such_file_or_directory) continue;  // moved before the end
    Error("Saves", "cannot replace {}: {}", path.string(), error.message());
    allMoved = false;
  }
  fs::remove(ListPath(), error);
  return allMoved;
}

bool Write(const Texts& texts) {
  MoveListedIntoPlace();  // an older list must not meet newer texts
  if (texts.size() == 1)
    return WriteFile(PrivateFolder() / texts.begin()->first, texts.begin()->second);
  std::string list;
  for (const auto& [name, text] : texts) {
    if (!WriteFile(Beside(PrivateFolder() / name), text)) return false;
    list += name + '\n';
  }
  return WriteFile(ListPath(), list) && MoveListedIntoPlace();
}
}  // namespace

AT_QUIT(afterSaving.clear())

void SaveFile(const std::string& name, std::string content) {
  const SavesTogether atLeastThisOne;
  Unwritten()[name] = std::move(content);
  hasNews = true;
}

std::optional<std::string> ReadSaved(const std::string& name) {
  if (const auto found = Unwritten().find(name); found != Unwritten().end()) return found->second;
  MoveListedIntoPlace();
  return ReadFile(PrivateFolder() / name);
}

void AfterSaving(std::function<void()> act) {
  const SavesTogether atOnceOrWithTheOthers;
  afterSaving.push_back(std::move(act));
}

SavesTogether::SavesTogether() { depth++; }

SavesTogether::~SavesTogether() {
  if (--depth > 0) return;
  if (std::exchange(hasNews, false)) {
    const bool failed = !Write(Unwritten());
    if (failed && !std::exchange(failing, true) && whenSavesFail) whenSavesFail();
    failing = failed;
    if (failed) return;
    for (const auto& [name, text] : std::exchange(Unwritten(), {}))
      Debug("Saves", "保存文件成功:{}", (PrivateFolder() / name).string());
  }
  if (failing) return;
  for (const auto& act : std::exchange(afterSaving, {})) act();
}
