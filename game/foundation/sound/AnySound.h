// Sounds of one kind stand side by side in EffectSoundType: three groans, five battle tunes.
#pragma once
#include "engine/time/Chance.h"
#include "game/foundation/sound/EffectSoundType.h"

// One of them by luck; both ends may come.
inline EffectSoundType AnySound(EffectSoundType first, EffectSoundType last) {
  return static_cast<EffectSoundType>(
      Chance::Int(static_cast<int>(first), static_cast<int>(last) + 1));
}
