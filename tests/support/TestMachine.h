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
#include "engine/time/Chance.h"
#include "game/foundation/facade/SdkFuc.h"
#include "game/selfplay/Trial.h"
#include "game/services/BrantleSDK.h"

class TestMachine : public testing::Test {
 protected:
  TestMachine() {
    Chance::Seed(7);  // what fails fails again
    ChangeMachine();
  }
  ~TestMachine() override {
    DropAnswers();
    ReleaseClock();
    Build::Reset();
  }

  static void ChangeMachine() {
    trial::NewPlayer(LogLevel::Off);
    StopClock(DateOf(2026, 3, 1, 12));
    ResetServices();
    UseWebPeer([](const WebRequest&) { return WebReply{0, "no network in tests", ""}; });
    Requests() = {};
  }
};
