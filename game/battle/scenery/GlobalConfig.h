// How good this machine is, and what it shows: shadows, grass that bends, effects.
#pragma once
#include "engine/object/Component.h"

class GlobalConfig : public Component {
 public:
  static inline Ref<GlobalConfig> _instance;

  bool bGrassInteraction = true, bOpenShadow = true, bShowKiller = true, bShowPickUp = true;
  bool bShowBuilding = false;
  bool bOpenPerformanceMode = true;  // all effects: the switch of the settings screen

  void Created() override { _instance = this; }
  void Started() override { UseProfile(); }
  void UseProfile();  // its switch for effects

  bool GetbGrassInteraction() const { return bGrassInteraction; }
  bool GetbOpenShadow() const { return bOpenShadow; }
  bool GetbShowKiller() const { return bShowKiller; }
  bool GetbShowPickUp() const { return bShowPickUp; }
  bool GetbShowBuilding() const { return bShowBuilding; }
  bool GetDeviceEffectController() const { return bOpenPerformanceMode; }

  void BT_bGrassInteraction() { bGrassInteraction = !bGrassInteraction; }
  void BT_bOpenShadow() { bOpenShadow = !bOpenShadow; }
  void BT_bShowKiller() { bShowKiller = !bShowKiller; }
  void BT_bShowPickUp() { bShowPickUp = !bShowPickUp; }
  void BT_bShowBuilding() { bShowBuilding = !bShowBuilding; }
  void SetbOpenShadow() { bOpenShadow = bOpenPerformanceMode; }
  void SetEffects(bool on);  // shadows go along
  void BT_DeviceEffectController() { SetEffects(!bOpenPerformanceMode); }
  void DeviceCheck();  // once for each installation: a weak machine starts without effects
};

// Sorts the machine into one of three tiers, unless the build names one ("deviceTier").
class InitDeviceSetting : public Component {
 public:
  static inline Ref<InitDeviceSetting> _instance;
  int level = 3;  // 1 weak to 3 strong

  void Created() override { _instance = this; }
  void Started() override;
  int RetrunLevelLv();  // the Chinese edition counts a middling machine as weak

 private:
  void DeviceLevelTJ();
};

// Gives the picture as much detail as the machine's tier bears.
class ShaderLOD : public Component {
 public:
  int highLOD = 600, midLOD = 550, lowLOD = 500;
  FIELDS(highLOD, midLOD, lowLOD)

  void Started() override;

 private:
  void LODSwitch();
};
