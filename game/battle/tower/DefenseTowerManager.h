// The tower that the squad defends. Its object wears the tag "DefenseTower", which is how enemies
// tell it from a hero.
#pragma once
#include <cstdint>

#include "engine/object/Component.h"

class DefenseTowerManager : public Component {
 public:
  static inline Ref<DefenseTowerManager> _instance;  // none outside of tower stages

  double currHp = 0, currHpMax = 0;
  bool isDeath = false;  // has fallen

  void Created() override { _instance = this; }

  // No hit takes more than 8 % of its full life; a negative one takes 2 % of what is left.
  void HitPlayer(int64_t hp, bool is_play_sound);
};
