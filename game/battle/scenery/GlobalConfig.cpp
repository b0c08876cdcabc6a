#include "game/battle/scenery/GlobalConfig.h"

#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"
#include "engine/render/WorldPicture.h"
#include "game/battle/scenery/TransparentControl.h"
#include "game/menus/popups/Notices.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/SdkHolder.h"

REGISTER(GlobalConfig, Component)
REGISTER(InitDeviceSetting, Component)
REGISTER(ShaderLOD, Component)

namespace {
constexpr const char* kSource = "GlobalConfig";
constexpr float kSettleSeconds = 3;                  // after the start, before tiers take effect
constexpr float kPictureScale[] = {0.7f, 0.85f, 1};  // by tier

void LogDevice(const DeviceFacts& device) {
  Debug(kSource, "SystemInfo.systemMemorySize:{}", device.memoryMB);
  Debug(kSource, "SystemInfo.processorCount:{}", device.processorCount);
  Debug(kSource, "SystemInfo.processorType:{}", device.processorType);
  Debug(kSource, "SystemInfo.processorFrequency:{}", device.processorMHz);
}

bool IsWeak(const DeviceFacts& device) {
  if (SdkHolder::IsChiese()) return device.processorMHz <= 2800 && device.memoryMB <= 3000;
  return device.processorMHz <= 2400 && device.memoryMB <= 2200;
}

int TierOf(const DeviceFacts& device) {
  if (device.processorMHz >= 2800 && device.memoryMB >= 3000) return 3;
  return device.processorMHz > 2200 || device.memoryMB > 2000 ? 2 : 1;
}
}  // namespace

void GlobalConfig::SetEffects(bool on) {
  bOpenPerformanceMode = on;
  SetbOpenShadow();
  pictureQuality.effects = on;
  if (TransparentControl::_instance) TransparentControl::_instance->UpdatePostPrecessController();
}

void GlobalConfig::UseProfile() {
  if (PlayerDataManage::_instance) SetEffects(PlayerDataManage::_instance->_save_data._effect);
}

void GlobalConfig::DeviceCheck() {
  LogDevice(Device());
  if (Settings::Int("DeviceChecked") != 0) return;
  Settings::Set("DeviceChecked", 1);
  if (!IsWeak(Device())) return;
  if (PlayerDataManage::_instance) {
    SetEffects(false);
    PlayerDataManage::_instance->SetEffect(false);
  }
  if (SystemTipsControl::_instance)
    SystemTipsControl::_instance->OpenSysTeamTip(SystemTipsControl::EffectsOff);
}

void InitDeviceSetting::Started() {
  const int named = Build::Int("deviceTier");
  level = named >= 1 && named <= 3 ? named : TierOf(Device());
  pictureQuality.scale = kPictureScale[level - 1];
  CallLater(&InitDeviceSetting::DeviceLevelTJ, kSettleSeconds);
  Debug(kSource, "PC 60FPS");
}

void InitDeviceSetting::DeviceLevelTJ() {
  SdkHolder::LogEvent(SdkEventName::DeviceLevel, {{"DeviceLevel", std::to_string(level)}});
}

int InitDeviceSetting::RetrunLevelLv() {
  if (level == 2 && SdkHolder::IsChiese()) level = 1;
  return level;
}

void ShaderLOD::Started() { CallLater(&ShaderLOD::LODSwitch, kSettleSeconds); }

void ShaderLOD::LODSwitch() {
  if (!InitDeviceSetting::_instance) return;
  const int tier = InitDeviceSetting::_instance->RetrunLevelLv();
  pictureQuality.detailLimit = tier == 1 || tier == 2 ? lowLOD : tier == 3 ? midLOD : highLOD;
}
