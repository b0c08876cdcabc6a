// A notice that says why a button did nothing: "not enough gems". It rises, stays and sinks.
#pragma once
#include "engine/ui/Motion.h"
#include "game/foundation/sound/EffectSoundManager.h"

inline void ShowRefusal(SceneObject* notice, float rest, float top, float seconds = 0.5f) {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::操作失败);
  RiseAndSink(notice, rest, top, seconds);
}
