// A machine of its own for each test: an empty private folder, a clock that stands still at noon on
// the first of March 2026 (UTC), services that answer by their script, no network.
#pragma once
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/platform/Answers.h"
#include "engine/platform/Build.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "engine/platform/OutsideServices.h"
#include "engine/platform/WallClock.h"
#include "engine/platform/Web.h"
#include "game/foundation/facade/SdkFuc.h"
#include "game/services/BrantleSDK.h"

class TestMachine : public testing::Test {
 protected:
  TestMachine() {
    SetLogLevel(LogLevel::Warn);
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    // In memory where that is possible: every save waits for the disk.
    const std::filesystem::path memory = "/dev/shm";
    folder_ =
        (access(memory.c_str(), W_OK) == 0 ? memory : std::filesystem::temp_directory_path()) /
        fmt::format("box-squad-{}-{}", getpid(), std::hash<std::string>()(test->name()));
    UsePrivateFolder(folder_);
    StopClock(DateOf(2026, 3, 1, 12));
    ResetServices();
    UseWebPeer([](const WebRequest&) { return WebReply{0, "no network in tests", ""}; });
    Requests() = {};
    SdkHolder::grantAgain = nullptr;
    SdkHelper::Reset();
    BrantleSDK::Reset();
  }
  ~TestMachine() override {
    DropAnswers();
    ReleaseClock();
    Build::Reset();
    std::error_code error;
    std::filesystem::remove_all(folder_, error);
  }

 private:
  std::filesystem::path folder_;
};
