// Hero 9's trap. It is armed after a second, springs on the first who steps in and catches
// everybody around: one kind halves their speed, the other holds them.
#pragma once
#include "engine/object/Component.h"

class HunterTrap : public Component {
 public:
  enum class TrapType { None, Slow, Stop };

  // set in the template
  Ref<SceneObject> Slow_buffeffect, Stop_buffeffect;      // stay on whom it caught
  Ref<SceneObject> Trigger_buffeffect, Range_buffeffect;  // flashes: on each of them, of the trap
  FIELDS(Slow_buffeffect, Stop_buffeffect, Trigger_buffeffect, Range_buffeffect)

  TrapType CurrentTrapType{};
  float TrapSustainTime = 1;  // seconds, then it is gone
  float _trigger_time = 1;    // ... until it is armed
  float _trigger_range = 10;  // units

  void BoomTarp();
  void Started() override;
  void TriggerEnter(SceneObject& other) override;

 private:
  void Arm() { armed_ = true; }
  bool Holds() const { return CurrentTrapType == TrapType::Stop; }
  bool armed_ = false;
};
