// The tests' own main: the log of a test is shown only when it fails, and it fails when the log has
// an error that nobody expected.
#include <gtest/gtest.h>

#include <optional>
#include <vector>

#include "engine/platform/Log.h"
#include "game/services/LocalPeer.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Project.h"

namespace {

struct Expected {
  std::string part;
  int times, seen = 0;
};
std::vector<Expected> expected;

bool IsMistake(const LogLine& line) {
  return line.level >= LogLevel::Error || line.text.find("has no state") != std::string::npos;
}

bool IsExpected(const std::string& line) {
  bool found = false;
  for (Expected& one : expected)
    if (line.find(one.part) != std::string::npos) found = true, one.seen++;
  return found;
}

class LogJudge : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    expected.clear();
    SetLogLevel(LogLevel::Off);
    log_.emplace(LogLevel::Info);  // Debug tells whole saves: hours of it fill the memory
  }

  void OnTestEnd(const testing::TestInfo& test) override {
    const std::vector<LogLine> lines = log_->Lines();
    log_.reset();
    for (const LogLine& line : lines)
      if (const std::string text = line.source + ": " + line.text;
          line.level >= LogLevel::Warn && !IsExpected(text) && IsMistake(line))
        ADD_FAILURE() << "unexpected in the log: " << text;
    for (const Expected& one : expected)
      if (one.times ? one.seen != one.times : one.seen == 0)
        ADD_FAILURE() << one.seen << " times in the log: " << one.part;
    if (!test.result()->Failed()) return;
    for (const LogLine& line : lines)
      if (line.level >= LogLevel::Info) fmt::print(stderr, "  {}: {}\n", line.source, line.text);
  }

  std::optional<LogRecorder> log_;
};

}  // namespace

void ExpectError(std::string part, int times) { expected.push_back({std::move(part), times}); }

int main(int count, char** words) {
  testing::InitGoogleTest(&count, words);
  answersOfTests = ProjectPath("tests/fixtures/Service");
  testing::UnitTest::GetInstance()->listeners().Append(new LogJudge);
  return RUN_ALL_TESTS();
}
