// The moment in which a boss comes into the picture: the camera leans towards him, and the light
// gathers round him. One after the other, if there are several.
#pragma once
#include "engine/object/Component.h"

class BossEntrance : public Component {
 public:
  void Update() override;
  void Disabled() override;

 private:
  static inline Ref<BossEntrance> _onStage;
  bool MayBegin() const;
  void Show(float part) const;  // 0 to 1: of light and lean

  float age_ = 0;  // seconds of the player, however fast the battle runs; a pause is none
};
