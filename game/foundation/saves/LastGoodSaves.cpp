#include "game/foundation/saves/LastGoodSaves.h"

#include <cctype>
#include <map>
#include <stdexcept>

#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/ParseJson.h"
#include "engine/platform/SaveCipher.h"
#include "engine/platform/SaveFiles.h"

namespace {
namespace fs = std::filesystem;
using Texts = std::map<std::string, std::string>;  // by the name of the file

fs::path Copies() { return PrivateFolder() / "last-good"; }

// Managers' files bear the names of their classes; what any program may read has a small letter.
Texts ReadAll(const fs::path& folder) {
  Texts texts;
  std::error_code error;
  for (const fs::directory_entry& file : fs::directory_iterator(folder, error)) {
    const std::string name = file.path().filename();
    if (!std::isupper(static_cast<unsigned char>(name[0])) || !name.ends_with(".json")) continue;
    if (auto text = ReadFile(file.path())) texts[name] = std::move(*text);
  }
  return texts;
}

bool IsSound(const std::string& saved) {
  const auto text = DecipherSave(saved);
  return text && !ParseJson(*text).is_discarded();
}

// Every save replaces its file, so a second name for today's file is a copy of it.
void KeepCopies(const Texts& texts) {
  const fs::path next = Copies().native() + ".next";
  std::error_code error;
  fs::remove_all(next, error);
  fs::create_directories(next, error);
  for (const auto& [name, text] : texts) {
    fs::create_hard_link(PrivateFolder() / name, next / name, error);
    if (error && !WriteFile(next / name, text)) return;
  }
  fs::remove_all(Copies(), error);
  fs::rename(next, Copies(), error);
}
}  // namespace

bool BringBackDamagedSaves() {
  ReadSaved("PlayerDataManage.json");  // finishes what a sudden end left half moved
  Texts copies = ReadAll(Copies());
  std::erase_if(copies, [](const auto& file) { return !IsSound(file.second); });
  Texts saved = ReadAll(PrivateFolder());
  std::erase_if(saved, [&](const auto& file) {  // of a manager that starts anew, see below
    return file.second.empty() && !copies.contains(file.first);
  });
  Texts damaged = saved;
  std::erase_if(damaged, [](const auto& file) { return IsSound(file.second); });
  if (damaged.empty()) {
    if (!saved.empty()) KeepCopies(saved);
    return false;
  }
  if (copies.empty()) {
    if (damaged.size() < saved.size()) return false;  // each manager sets its own file aside
    throw std::runtime_error(
        "The saved game is damaged, or belongs to another build of Box Squad. It lies unchanged "
        "in " +
        PrivateFolder().string());
  }
  {
    const SavesTogether together;
    for (const auto& [name, text] : saved)
      if (!copies.contains(name)) SaveFile(name, "");  // its manager starts anew, as it did then
    for (auto& [name, text] : copies) SaveFile(name, std::move(text));
  }
  for (const auto& [name, text] : damaged) {
    Warn("Saves", "{} is damaged: the profile of an earlier start is back", name);
    WriteFile(PrivateFolder() / (name + ".damaged"), text);
  }
  return true;
}
