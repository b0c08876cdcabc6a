#include "game/foundation/sound/NamedSound.h"

#include <optional>

#include "engine/audio/Audio.h"
#include "engine/platform/Log.h"
#include "engine/platform/ParseNumber.h"
#include "game/foundation/BattleEnd.h"
#include "game/foundation/sound/EffectSoundManager.h"

namespace {

// By its name or its number.
std::optional<EffectSoundType> SoundNamed(const std::string& name) {
  if (const Sound* sound = Audio::Find(name)) return static_cast<EffectSoundType>(sound->number);
  if (const auto number = ParseNumber<int>(name)) return static_cast<EffectSoundType>(*number);
  Error("Sounds", "{}:音效不存在", name);
  return {};
}

}  // namespace

void PlaySoundNamed(const std::string& name) {
  if (isBattleOver) return;
  if (const Sound* sound = Audio::Find(name))
    EffectSoundManager::PlaySingleMusic(sound);
  else if (const auto numbered = SoundNamed(name))
    EffectSoundManager::PlaySingleMusic(*numbered);
}

void SustainSoundNamed(const std::string& name, SceneObject* owner) {
  if (const auto sound = SoundNamed(name))
    EffectSoundManager::PlaySingleSustainMusic(*sound, owner);
}

void StopSoundNamed(const std::string& name, SceneObject* owner) {
  if (const auto sound = SoundNamed(name))
    EffectSoundManager::StopSingleSustainMusic(*sound, owner);
}
