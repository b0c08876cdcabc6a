#include "game/services/SdkTools.h"

#include <algorithm>
#include <cmath>
#include <fstream>

#include "engine/platform/Files.h"

namespace Sdk {

std::string SaveData::ReSave(std::string_view key, std::string_view value) {
  Save(key, value);
  return std::string(value);
}

std::string SaveData::ReLoad(std::string_view key, std::string_view otherwise) {
  return Has(key) ? Load(key) : ReSave(key, otherwise);
}

std::string SaveData::ReadJsonFile(const std::filesystem::path& path) {
  std::string text = ReadFile(path).value_or("");
  std::erase_if(text, [](char c) { return c == '\n' || c == '\r'; });
  return text;
}

void SaveData::WriterJsonFile(const std::filesystem::path& path, std::string_view text,
                              bool append) {
  std::string whole = append ? ReadFile(path).value_or("") : "";
  whole.append(text).append("\n");
  if (!WriteFile(path, whole)) throw std::runtime_error("cannot write " + path.string());
}

void SaveData::SaveFile(std::string_view text) {
  WriterJsonFile(PrivateFolder() / "GameSave_1", text, false);
}

int64_t TimeTool::GetTsTime() { return UtcMilliseconds(); }

int32_t TimeTool::GetSecTime() {
  return static_cast<int32_t>(std::nearbyint(static_cast<double>(UtcMilliseconds()) / 1000));
}

int64_t TimeTool::GetDayTime() {
  return static_cast<int64_t>(
      std::nearbyint(static_cast<double>(UtcMilliseconds()) / (DayTS * 1000.0)));
}

int64_t TimeTool::GetTsTimeBy(DateTime time) { return time.time_since_epoch().count(); }

int32_t TimeTool::Timediff(int64_t a, int64_t b) { return static_cast<int32_t>((a - b) / DayTS); }

}  // namespace Sdk
