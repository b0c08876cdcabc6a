// How good this machine is, and what it shows: shadows, grass that bends, effects.
#pragma once
#include "engine/object/Component.h"

class GlobalConfig : public Component {
 public:
  static inline Ref<GlobalConfig> _instance;

  bool bGrassInteraction = true, bOpenShadow = true, bShowKiller = true, bShowPickUp = true;
  bool bOpenPerformanceMode = true;  // all effects: the switch of the settings screen

  void Created() override { _instance = this; }
  void SetEffects(bool on);  // shadows go along
  void BT_DeviceEffectController() { SetEffects(!bOpenPerformanceMode); }
  void DeviceCheck();  // once for each installation: a weak machine starts without effects
};

class InitDeviceSetting : public Component {
 public:
  static inline Ref<InitDeviceSetting> _instance;
  int level = 3;  // 1 weak to 3 strong

  void Created() override { _instance = this; }
  void Started() override;
  int RetrunLevelLv();

 private:
  void DeviceLevelTJ();
};
