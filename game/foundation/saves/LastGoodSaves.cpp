#include "game/foundation/saves/LastGoodSaves.h"

#include <fcntl.h>

#include <algorithm>
#include <cctype>
#include <chrono>
#include <cstdio>
#include <map>
#include <set>

#include "engine/content/Load.h"
#include "engine/object/SceneObject.h"
#include "engine/object/World.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "engine/platform/ParseJson.h"
#include "engine/platform/SaveCipher.h"
#include "engine/platform/SaveFiles.h"
#include "engine/platform/WallClock.h"
#include "game/foundation/saves/SavingManager.h"

namespace {
namespace fs = std::filesystem;
using Texts = std::map<std::string, std::string>;  // by the name of the file

constexpr const char* kOrders = "orders.json";
constexpr const char* kCameBack = "saves-came-back";
int copiesMade = 0;

fs::path Copies() { return PrivateFolder() / "last-good"; }
fs::path NextCopies() { return PrivateFolder() / "last-good.next"; }
fs::path OldCopies() { return PrivateFolder() / "last-good.old"; }

// Managers' files bear the names of their classes; what any program may read has a small letter.
bool IsEnciphered(const std::string& name) {
  return std::isupper(static_cast<unsigned char>(name[0]));
}
bool HasEnciphered(const Texts& texts) {
  return std::ranges::any_of(texts, [](const auto& file) { return IsEnciphered(file.first); });
}

bool IsSound(const std::string& name, const std::string& saved) {
  if (!IsEnciphered(name)) return !ParseChecked(saved).is_discarded();
  const auto text = DecipherSave(saved);
  if (!text || !ParseJson(*text).is_structured()) return false;
  for (const Component* component : LoadTemplate("Prefab/LoadJsonData")->Components())
    if (const auto* manager = dynamic_cast<const ProfileManager*>(component);
        manager && manager->File() == name)
      return manager->IsRecord(*text);
  return true;
}

bool HasOurKey(const std::string& name, const std::string& saved) {
  return !IsEnciphered(name) || DecipherSave(saved);
}

std::set<std::string> NamesIn(const fs::path& folder) {
  std::set<std::string> names;
  std::error_code error;
  for (const fs::directory_entry& file : fs::directory_iterator(folder, error))
    if (file.path().extension() == ".json") names.insert(file.path().filename());
  return names;
}

// They were sound when they were made. A second name of a saved file is no copy: what spoils one
// spoils both.
Texts ReadCopies() {
  Texts texts;
  std::error_code error;
  if (!fs::exists(Copies(), error)) fs::rename(OldCopies(), Copies(), error);
  fs::remove_all(NextCopies(), error);
  for (const std::string& name : NamesIn(Copies()))
    if (const auto text = ReadFile(Copies() / name);
        text && fs::hard_link_count(Copies() / name, error) == 1)
      texts[name] = *text;
  return texts;
}

Texts ReadSound(const Texts& copies) {
  Texts texts;
  for (const std::string& name : NamesIn(PrivateFolder())) {
    const auto text = ReadSaved(name);
    const auto copy = copies.find(name);
    if (!text) continue;
    const bool isUnchanged = copy != copies.end() && copy->second == *text;
    if (isUnchanged ? HasOurKey(name, *text) : IsSound(name, *text)) texts[name] = *text;
  }
  return texts;
}

// What the folder has and cannot be read, and what only the copies have. An empty file that they
// lack belongs to a manager that starts anew, see below.
std::set<std::string> FindDamaged(const Texts& sound, const Texts& copies) {
  std::set<std::string> damaged = NamesIn(PrivateFolder());
  std::erase_if(damaged, [&](const std::string& name) {
    return !copies.contains(name) && ReadFile(PrivateFolder() / name) == "";
  });
  for (const auto& [name, text] : copies) damaged.insert(name);
  for (const auto& [name, text] : sound) damaged.erase(name);
  return damaged;
}

// What has not changed keeps its copy.
void WriteCopies(const Texts& texts, const Texts& copies) {
  const fs::path next = NextCopies();
  std::error_code error;
  fs::create_directories(next, error);
  for (const auto& [name, text] : texts) {
    const auto copy = copies.find(name);
    if (copy != copies.end() && copy->second == text)
      fs::create_hard_link(Copies() / name, next / name, error);
    if (!fs::exists(next / name, error)) WriteCached(next / name, text);
    if (!fs::exists(next / name, error)) return Warn("Saves", "no room for a copy of {}", name);
  }
  // In one step, where the file system can: at no moment there is none.
  if (renameat2(AT_FDCWD, next.c_str(), AT_FDCWD, Copies().c_str(), RENAME_EXCHANGE) != 0) {
    fs::rename(Copies(), OldCopies(), error);
    fs::rename(next, Copies(), error);
    fs::remove_all(OldCopies(), error);
  }
  fs::remove_all(next, error);
}

void KeepCopies(const Texts& texts, const Texts& copies) {
  copiesMade++;
  BesideSaving([texts, copies] { WriteCopies(texts, copies); });
}

void SetDamagedAside(const std::string& name) {
  const fs::path path = PrivateFolder() / name, aside = path.native() + ".damaged";
  std::error_code error;
  Warn("Saves", "{} is damaged: the last good copy of the whole profile is back", name);
  if (!fs::exists(fs::symlink_status(path, error))) return;
  fs::remove_all(aside, error);
  fs::rename(path, aside, error);
}

void Restore(const Texts& copies, const std::set<std::string>& damaged) {
  for (const std::string& name : damaged) SetDamagedAside(name);
  const SavesTogether together;
  for (const std::string& name : NamesIn(PrivateFolder()))
    if (IsEnciphered(name) && !copies.contains(name))
      SaveFile(name, "");  // its manager starts anew, as it did then
  for (const auto& [name, text] : copies)
    if (name != kOrders || damaged.contains(name))  // who has paid since then still gets his goods
      SaveFile(name, text);
  SaveFile(kCameBack, std::to_string(UtcMilliseconds()));
}
}  // namespace

bool BringBackDamagedSaves() {
  ReadSaved("PlayerDataManage.json");  // finishes what a sudden end has left
  Texts copies = ReadCopies();
  const Texts sound = ReadSound(copies);
  if (!FindDamaged(sound, copies).empty())
    std::erase_if(copies, [](const auto& file) { return !IsSound(file.first, file.second); });
  const std::set<std::string> damaged = FindDamaged(sound, copies);
  if (damaged.empty()) {
    if (!sound.empty()) KeepCopies(sound, copies);
    return false;
  }
  if (HasEnciphered(copies)) {
    Restore(copies, damaged);
    return true;
  }
  if (HasEnciphered(sound) || std::ranges::none_of(damaged, IsEnciphered))
    return false;  // each manager sets its own file aside
  throw CannotPlay("SavesUnreadable", PrivateFolder());
}

int LastGoodCopies() { return copiesMade; }

void RenewLastGoodSaves() {
  AfterSaving([] {
    const Texts copies = ReadCopies(), sound = ReadSound(copies);
    const std::set<std::string> damaged = FindDamaged(sound, copies);
    if (damaged.empty()) return KeepCopies(sound, copies);
    for (ProfileManager* manager : World::All<ProfileManager>())  // they still hold all of it
      if (damaged.contains(manager->File())) manager->SaveData(false);
  });
}

void RenewLastGoodSavesEveryMinute() {
  using Clock = std::chrono::steady_clock;
  static Clock::time_point last = Clock::now();
  if (Clock::now() - last < std::chrono::minutes(1)) return;
  last = Clock::now();
  RenewLastGoodSaves();
}

std::string WhenSavesCameBack() { return ReadSaved(kCameBack).value_or(""); }
