#include "game/foundation/GlobalConfig.h"

#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"
#include "engine/render/WorldPicture.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/menus/Notices.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(GlobalConfig, Component)
REGISTER(InitDeviceSetting, Component)

void GlobalConfig::SetEffects(bool on) {
  bOpenPerformanceMode = bOpenShadow = on;
  pictureQuality.detailLimit = on ? 600 : 500;
}

void GlobalConfig::DeviceCheck() {
  const DeviceFacts& device = Device();
  Info("GlobalConfig", "{} MB of memory, {} x {} at {} MHz", device.memoryMB, device.processorCount,
       device.processorType, device.processorMHz);
  if (Settings::Int("DeviceChecked") != 0) return;
  Settings::Set("DeviceChecked", 1);
  const bool chinese = SdkHolder::IsChiese();
  if (device.processorMHz > (chinese ? 2800 : 2400) || device.memoryMB > (chinese ? 3000 : 2200))
    return;
  SetEffects(false);
  PlayerDataManage::_instance->SetEffect(false);
  if (SystemTipsControl::_instance) SystemTipsControl::_instance->OpenSysTeamTip(2);
}

void InitDeviceSetting::Started() {
  const DeviceFacts& device = Device();
  const bool strong = device.processorMHz >= 2800 && device.memoryMB >= 3000;
  const bool middling = device.processorMHz > 2200 || device.memoryMB > 2000;
  level = strong ? 3 : middling ? 2 : 1;
  CallLater(&InitDeviceSetting::DeviceLevelTJ, 3);
}

void InitDeviceSetting::DeviceLevelTJ() {
  SdkHolder::LogEvent(SdkEventName::DeviceLevel, {{"DeviceLevel", std::to_string(level)}});
}

int InitDeviceSetting::RetrunLevelLv() {
  if (level == 2 && SdkHolder::IsChiese()) level = 1;
  return level;
}
