/*
 * Checks the saves and rebuilds damaged ones from their copies. RestoreSaves gathers the names
 * from both folders, reads file and copy of each, and refuses to go on if they are not ours; then
 * Find chooses a state and a text per save, and the loop sets damaged files aside and writes the
 * text where needed. PutLostAside takes the states that came out and clears away what could not be
 * rebuilt, so it has to run after RestoreSaves.
 */
#include "game/foundation/saves/LastGoodSaves.h"

#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <optional>
#include <set>

#include "engine/content/Load.h"
#include "engine/object/SceneObject.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "engine/platform/ParseJson.h"
#include "engine/platform/SaveCipher.h"
#include "engine/platform/SaveFiles.h"
#include "game/foundation/saves/SavingManager.h"

namespace {
namespace fs = std::filesystem;
using Json = nlohmann::ordered_json;
using Text = std::optional<std::string>;

struct Save {
  std::string name;
  Text file, copy;
  bool isSound = false;  // the file
};

// Managers' files bear the names of their classes; what any program may read has a small letter.
bool IsEnciphered(const std::string& name) {
  return std::isupper(static_cast<unsigned char>(name[0]));
}

// Plain files need a right checksum. Enciphered ones have to decipher, parse and, if a manager in
// the template owns the name, be accepted as its record; a name without a manager passes with
// well-formed JSON.
bool IsSound(const std::string& name, const Text& saved) {
  if (!saved) return false;
  if (!IsEnciphered(name)) return !ParseChecked(*saved).is_discarded();
  const Text text = DecipherSave(*saved);
  if (!text || !ParseJson(*text).is_structured()) return false;
  for (const Component* component : LoadTemplate("Prefab/LoadJsonData")->Components())
    if (const auto* manager = dynamic_cast<const ProfileManager*>(component);
        manager && manager->File() == name)
      return manager->IsRecord(*text);
  return true;
}

bool IsOfOtherBuild(const Save& save) {
  return !save.isSound && IsEnciphered(save.name) &&
         (HasUnknownKey(save.file.value_or("")) || HasUnknownKey(save.copy.value_or("")));
}

// Somebody has played as root, or brought a backup back as root.
bool IsOfOtherUser(const fs::path& path) {
  return access(path.c_str(), R_OK) != 0 && errno == EACCES;
}

bool AreNotOurs(const std::vector<Save>& saves) {
  return IsOfOtherUser(PrivateFolder()) || std::ranges::any_of(saves, [](const Save& save) {
           return IsOfOtherBuild(save) || IsOfOtherUser(PrivateFolder() / save.name);
         });
}

// An earlier version has played since: it writes no copies with its files.
bool HasOlderCopy(const Save& save) {
  return save.isSound && save.copy != save.file && IsSound(save.name, save.copy);
}

// Plain text whose checksum is wrong: a byte has changed, or an earlier version has written it and
// kept that line as it was.
Text WithOwnChecksum(const Save& save) {
  // An enciphered save gives a null value here, which is no object, so it never gets a text of
  // this kind.
  const Json values = IsEnciphered(save.name) ? Json() : ParseJson(save.file.value_or(""));
  return values.is_object() ? Text(WithChecksum(values)) : std::nullopt;
}

struct Found {
  SaveState state;
  Text text;
};

Found Find(const Save& save, bool areCopiesOlder) {
  if (save.isSound) return {SaveState::Sound, save.file};
  const Text text = WithOwnChecksum(save);
  const bool hasCopy = IsSound(save.name, save.copy);
  // Example: settings.json parses but its checksum is wrong. With a sound copy and no sign of an
  // earlier version, the copy wins, as a byte may have changed. If some save shows that copies are
  // older, the file's own values stay, with a new checksum.
  if (text && (areCopiesOlder || !hasCopy)) return {SaveState::Sound, text};
  if (!hasCopy) return {SaveState::Lost, std::nullopt};
  return {areCopiesOlder ? SaveState::FromOlderCopy : SaveState::FromCopy, save.copy};
}

void AddNames(const fs::path& folder, std::set<std::string>& names) {
  std::error_code error;
  for (const fs::directory_entry& file : fs::directory_iterator(folder, error))
    if (file.path().extension() == ".json") names.insert(file.path().filename());
}

std::vector<Save> FindSaves() {
  std::set<std::string> names;
  AddNames(PrivateFolder(), names);
  // Names from here too, so that a file that has vanished is still found by its copy.
  AddNames(CopyOfSaved(""), names);
  std::vector<Save> saves;
  for (const std::string& name : names) {
    const Text file = ReadSaved(name);
    saves.push_back({name, file, ReadFile(CopyOfSaved(name)), IsSound(name, file)});
  }
  return saves;
}

// Earlier versions kept second names of the files in place of copies: what spoils one spoils both.
bool HasCopyOfItsOwn(const Save& save) {
  std::error_code error;
  // On an error equivalent answers false, so the copy then counts as its own.
  return save.copy == save.file &&
         !fs::equivalent(PrivateFolder() / save.name, CopyOfSaved(save.name), error);
}

void TakeAway(const fs::path& path) {
  std::error_code error;
  // symlink_status doesn't follow links, so a link whose target is gone is still found.
  if (fs::exists(fs::symlink_status(path, error))) SetAside(path);
}

void MakeRoomForCopies() {
  std::error_code error;
  const fs::path folder = CopyOfSaved("").parent_path();
  if (!fs::is_directory(folder, error)) TakeAway(folder);
}

}  // namespace

std::map<std::string, SaveState> RestoreSaves() {
  ReadSaved("settings.json");  // finishes what a sudden end has left
  const std::vector<Save> saves = FindSaves();
  if (AreNotOurs(saves)) throw CannotPlay("SavesUnreadable", PrivateFolder());
  const SavesTogether together;
  const bool areCopiesOlder = std::ranges::any_of(saves, HasOlderCopy);
  MakeRoomForCopies();
  std::map<std::string, SaveState> states;
  for (const Save& save : saves) {
    const auto [state, text] = Find(save, areCopiesOlder);
    states[save.name] = state;
    if (state == SaveState::Lost) continue;
    // The damaged file goes aside first, so that the copy's text isn't written over it.
    if (state != SaveState::Sound) TakeAway(PrivateFolder() / save.name);
    if (!save.copy) TakeAway(CopyOfSaved(save.name));
    // A sound file with an equal copy of its own isn't written again; one whose copy is missing,
    // different or a second name of the file is.
    if (text && !(save.isSound && HasCopyOfItsOwn(save))) SaveFile(save.name, *text);
  }
  return states;
}

void PutLostAside(const std::map<std::string, SaveState>& states) {
  for (const auto& [name, state] : states) {
    // The states date from the restore, so the file is read and judged again here.
    if (state != SaveState::Lost || IsSound(name, ReadSaved(name))) continue;
    TakeAway(PrivateFolder() / name);
    TakeAway(CopyOfSaved(name));
  }
}
