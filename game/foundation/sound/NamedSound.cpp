/*
 * Turns a written name into a sound and passes it on to EffectSoundManager. A text without a match
 * becomes null, for which the service plays nothing.
 */
#include "game/foundation/sound/NamedSound.h"

#include "engine/audio/Audio.h"
#include "engine/platform/Log.h"
#include "engine/platform/ParseNumber.h"
#include "game/foundation/BattleEnd.h"
#include "game/foundation/sound/EffectSoundManager.h"

namespace {

// By its name or its number.
const Sound* SoundNamed(const std::string& name) {
  // The name goes first: a clip called "12" wins over the one numbered 12.
  if (const Sound* sound = Audio::Find(name)) return sound;
  if (const auto number = ParseNumber<int>(name))
    for (const Sound* sound : Audio::All())
      if (sound->number >= 0 && sound->number == *number) return sound;
  Error("Sounds", "{}:音效不存在", name);
  return nullptr;
}

}  // namespace

// Needs its own battle check, since PlaySingleMusic holds back only crowd sounds then.
void PlaySoundNamed(const std::string& name) {
  if (!isBattleOver) EffectSoundManager::PlaySingleMusic(SoundNamed(name));
}

void SustainSoundNamed(const std::string& name, SceneObject* owner) {
  EffectSoundManager::PlaySingleSustainMusic(SoundNamed(name), owner);
}

void StopSoundNamed(const std::string& name, SceneObject* owner) {
  EffectSoundManager::StopSingleSustainMusic(SoundNamed(name), owner);
}
