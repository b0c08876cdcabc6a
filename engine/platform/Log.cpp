#include "engine/platform/Log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <atomic>
#include <mutex>

namespace {
std::mutex recordersLock;
std::vector<LogRecorder*> recorders;
std::atomic<LogLevel> lowestOnConsole = LogLevel::Info, lowestRecorded = LogLevel::Off;

spdlog::logger& Console() {
  static spdlog::logger* console =
      [] {  // lives to the very end: destructors of statics may still log
        auto* made =
            new spdlog::logger("game", std::make_shared<spdlog::sinks::stderr_color_sink_mt>());
        made->set_level(spdlog::level::trace);
        made->set_pattern("%T.%e %^%l%$ %v");
        return made;
      }();
  return *console;
}

spdlog::level::level_enum ConsoleLevel(LogLevel level) {
  switch (level) {
    case LogLevel::Debug:
      return spdlog::level::debug;
    case LogLevel::Info:
      return spdlog::level::info;
    case LogLevel::Warn:
      return spdlog::level::warn;
    default:
      return spdlog::level::err;
  }
}
}  // namespace

void SetLogLevel(LogLevel lowest) { lowestOnConsole = lowest; }

bool IsLogged(LogLevel level) {
  return level >= std::min(lowestOnConsole.load(), lowestRecorded.load());
}

void WriteLog(LogLevel level, std::string_view source, fmt::string_view format,
              fmt::format_args values) {
  if (!IsLogged(level)) return;
  const std::string text = fmt::vformat(format, values);
  if (level >= lowestOnConsole) Console().log(ConsoleLevel(level), "{}: {}", source, text);
  if (level < lowestRecorded) return;
  std::lock_guard lock(recordersLock);
  for (LogRecorder* recorder : recorders)
    if (level >= recorder->Lowest()) recorder->lines_.push_back({level, std::string(source), text});
}

static void FindLowest() {
  LogLevel lowest = LogLevel::Off;
  for (const LogRecorder* recorder : recorders) lowest = std::min(lowest, recorder->Lowest());
  lowestRecorded = lowest;
}

LogRecorder::LogRecorder(LogLevel lowest) : lowest_(lowest) {
  std::lock_guard lock(recordersLock);
  recorders.push_back(this);
  FindLowest();
}

LogRecorder::~LogRecorder() {
  std::lock_guard lock(recordersLock);
  std::erase(recorders, this);
  FindLowest();
}

std::vector<LogLine> LogRecorder::Lines() const {
  std::lock_guard lock(recordersLock);
  return lines_;
}

int LogRecorder::Count(std::string_view part, LogLevel lowest) const {
  std::lock_guard lock(recordersLock);
  return static_cast<int>(std::count_if(lines_.begin(), lines_.end(), [&](const LogLine& line) {
    return line.level >= lowest && line.text.find(part) != std::string::npos;
  }));
}

void LogRecorder::Clear() {
  std::lock_guard lock(recordersLock);
  lines_.clear();
}
