// Small tools that the platform facade stands on: texts in the stored settings, times since 1970.
#pragma once
#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

#include "engine/platform/Settings.h"
#include "engine/platform/WallClock.h"

namespace Sdk {

struct SaveData {
  static void Save(std::string_view key, std::string_view value) { Settings::Set(key, value); }
  static void Save(std::string_view key, int64_t value) { Save(key, std::to_string(value)); }
  static std::string Load(std::string_view key, std::string_view otherwise = "") {
    return Settings::Text(key, otherwise);
  }
  static bool Has(std::string_view key) { return Settings::Has(key); }
  static std::string ReSave(std::string_view key, std::string_view value);  // answers the value
  // Stores it when absent.
  static std::string ReLoad(std::string_view key, std::string_view otherwise);

  // Without its line breaks; "" when missing.
  static std::string ReadJsonFile(const std::filesystem::path& path);
  // May throw.
  static void WriterJsonFile(const std::filesystem::path& path, std::string_view text, bool append);
  static void SaveFile(std::string_view text);  // "GameSave_1" in the private folder
};

// Rounded to the nearest whole number, halves to the even one.
// That is why a day number changes at noon UTC; stored days rely on it.
struct TimeTool {
  static constexpr int32_t DayTS = 86400;  // seconds in a day
  static int64_t GetTsTime();              // milliseconds
  static int32_t GetSecTime();
  static int64_t GetDayTime();
  static int64_t GetTsTimeBy(DateTime time);      // milliseconds
  static int32_t Timediff(int64_t a, int64_t b);  // whole days from b to a, both in seconds
};

}  // namespace Sdk
