// The base of all fixtures: an empty folder for saves, a clock that stands still at noon on the
// first of March 2026 (UTC), services that answer by their script, no network.
#pragma once
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "engine/object/World.h"
#include "engine/platform/Answers.h"
#include "engine/platform/Build.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "engine/platform/OutsideServices.h"
#include "engine/platform/WallClock.h"
#include "engine/platform/Web.h"
#include "engine/time/Chance.h"
#include "game/selfplay/Trial.h"
#include "game/services/BrantleSDK.h"
#include "game/services/SdkFuc.h"
#include "game/services/SdkId.h"

inline int Setting(const char* name, int usual) {  // of the environment
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : usual;
}

class TestMachine : public testing::Test {
 protected:
  TestMachine() {
    Chance::Seed(7);  // what fails fails again
    ChangeMachine();
    device_ = Device();
  }
  ~TestMachine() override {
    DropAnswers();
    ReleaseClock();
    Build::Reset();
    Device() = device_;
    SdkId::Channel = channel_;
  }

  static void UseChineseEdition() {
    Build::Set("applicationId", Build::Text("chineseApplicationId"));
  }
  static bool IsInMenu() { return World::SceneName() == "MainUIScene"; }
  static bool IsInBattle() { return World::SceneName().starts_with("Scene_"); }
  static int Reported(const std::string& event) {  // how often
    return static_cast<int>(std::ranges::count_if(
        Services().Reported(),
        [&](const std::string& line) { return line.find(event) != line.npos; }));
  }
  static void ChangeMachine() {
    trial::NewPlayer(LogLevel::Off);
    StopClock(DateOf(2026, 3, 1, 12));
    ResetServices();
    UseWebPeer([](const WebRequest&) { return WebReply{0, "no network in tests", ""}; });
    Requests() = {};
  }

 private:
  DeviceFacts device_;
  const std::string channel_ = SdkId::Channel;
};
