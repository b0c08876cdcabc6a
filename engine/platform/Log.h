// What the program tells its developers. The source says where: a class, or a file with its line.
//   Warn("Bosses.json:12", "boss '{}' has no skin {}", name, skin);
#pragma once
#include <fmt/format.h>

#include <string>
#include <string_view>
#include <vector>

// Debug tells what happens in every game; Info what is seldom and explains the rest. So a reader of
// the console, or of a failed test, finds the line that matters.
enum class LogLevel { Debug, Info, Warn, Error, Off };

void SetLogLevel(LogLevel lowest);  // what reaches the console; Info and above at the start
bool IsLogged(LogLevel level);      // somebody reads it: the console or a LogRecorder
void WriteLog(LogLevel level, std::string_view source, fmt::string_view format,
              fmt::format_args values);

template <class... T>
void Debug(std::string_view source, fmt::format_string<T...> format, T&&... values) {
  if (IsLogged(LogLevel::Debug))
    WriteLog(LogLevel::Debug, source, format, fmt::make_format_args(values...));
}
template <class... T>
void Info(std::string_view source, fmt::format_string<T...> format, T&&... values) {
  WriteLog(LogLevel::Info, source, format, fmt::make_format_args(values...));
}
template <class... T>
void Warn(std::string_view source, fmt::format_string<T...> format, T&&... values) {
  WriteLog(LogLevel::Warn, source, format, fmt::make_format_args(values...));
}
template <class... T>
void Error(std::string_view source, fmt::format_string<T...> format, T&&... values) {
  WriteLog(LogLevel::Error, source, format, fmt::make_format_args(values...));
}

struct LogLine {
  LogLevel level;
  std::string source, text;
};

// Keeps the lines that are written while it lives. Tests read them.
class LogRecorder {
 public:
  explicit LogRecorder(LogLevel lowest = LogLevel::Debug);
  ~LogRecorder();
  LogRecorder(const LogRecorder&) = delete;
  std::vector<LogLine> Lines() const;
  int Count(std::string_view part,
            LogLevel lowest = LogLevel::Debug) const;  // lines with this in their text
  void Clear();
  LogLevel Lowest() const { return lowest_; }

 private:
  const LogLevel lowest_;
  std::vector<LogLine> lines_;
  friend void WriteLog(LogLevel, std::string_view, fmt::string_view, fmt::format_args);
};
