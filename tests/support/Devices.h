// The fixture for one player with several devices: each has its own saves, all share the cloud.
#pragma once
#include <string>

#include "engine/platform/Device.h"
#include "engine/platform/Settings.h"
#include "game/services/SdkHolder.h"
#include "tests/support/Menu.h"

class Devices : public MenuTest {
 protected:
  Devices() { ReachCloud(true); }

  void ReachCloud(bool isInReach) {
    std::filesystem::create_directories(home_ / "cloud");
    Build::Set("cloudFolder", (home_ / (isInReach ? "cloud" : "not mounted")).string());
  }
  // He waits until the title has gone. A copied folder brings its id along.
  void SwitchOn(const std::string& device) {
    trial::Quit();
    UsePrivateFolder(home_ / device);
    if (!Settings::Has("DeviceId")) Settings::Set("DeviceId", device);
    Device().uniqueId = Settings::Text("DeviceId");
    drive::Load("Loding");
    ASSERT_TRUE(drive::Until([] { return World::SceneName() != "Loding"; }, 12));
  }
  static void SwitchOff() {
    SdkHolder::SendNewsAndWait();
    trial::Quit();
  }

  const std::filesystem::path home_ = PrivateFolder();
};
