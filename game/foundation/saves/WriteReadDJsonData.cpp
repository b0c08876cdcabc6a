/*
 * Reads and writes enciphered save files for callers that deal in plain text. Loading deciphers
 * the file; if that fails, the file is set aside and its copy is tried and, when readable, saved
 * in its place.
 */
#include "game/foundation/saves/WriteReadDJsonData.h"

#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/SaveCipher.h"
#include "engine/platform/SaveFiles.h"

REGISTER(WriteReadDJsonData, Component)

void WriteReadDJsonData::Created() {
  // Set first, so that whenCreated can already use it.
  _instance = this;
  if (whenCreated) whenCreated(object);
}

std::optional<std::string> WriteReadDJsonData::LoadJsonFromFile(const std::string& filename) {
  const auto path = PrivateFolder() / filename;
  const auto saved = ReadSaved(filename);
  if (!saved) {
    std::error_code error;
    if (std::filesystem::exists(path, error))
      SetAside(filename);  // it is there and cannot be read: no reason to write over it
    else
      Debug("Saves", "文件不存在");
    return std::nullopt;
  }
  if (saved->empty()) {
    Debug("Saves", "{}文件内无数据", filename);
    return std::nullopt;
  }
  if (auto text = DecipherSave(*saved)) {
    Debug("Saves", "{}数据读取成功", filename);
    return text;
  }
  SetAside(path);  // spoilt during play
  const std::string copy = ReadFile(CopyOfSaved(filename)).value_or("");
  auto text = DecipherSave(copy);
  // The copy is still enciphered and goes back as it is; if it can't be deciphered either, nothing
  // is written and the answer is none.
  if (text) SaveFile(filename, copy);
  return text;
}

void WriteReadDJsonData::ForceSaveJson(const std::string& JsonStr, const std::string& filename,
                                       bool) {
  if (const auto saved = EncipherSave(JsonStr))
    SaveFile(filename, *saved);
  else
    Error("Saves", "{} is not saved: the build's save key must have 32 characters", filename);
}

// An absolute path may be given too: the path operator then drops the folder on its left.
void WriteReadDJsonData::SetAside(const std::string& filename) {
  ::SetAside(PrivateFolder() / filename);
}
