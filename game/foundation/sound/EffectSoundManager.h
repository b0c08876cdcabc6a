// The one sound service: rules name a sound, it finds the clip and keeps the sources. There are
// four ways to play: once, sustained (loops until stopped), as music, and on a source of the
// caller's own, which is then heard from its place. Without a service every call is silent.
#pragma once
#include <vector>

#include "engine/audio/AudioSource.h"
#include "game/foundation/sound/EffectSoundType.h"

struct EffectAudioStuct {
  EffectSoundType ClipType{};
  const Sound* audioClip = nullptr;
  FIELDS(ClipType, audioClip)
};

class EffectSoundManager : public Component {
 public:
  static inline Ref<EffectSoundManager> _Instance;

  std::vector<EffectAudioStuct> effectAudioStuct;  // left empty: every sound under its number
  FIELDS(effectAudioStuct)

  // Once
  static void PlaySingleMusic(EffectSoundType type);
  static void PlaySingleMusic(EffectSoundType type, SceneObject* target, AudioSource* source);
  static void PlaySingleMusic3D(EffectSoundType type, AudioSource* source);  // not after the battle
  static void PlaySingleMusic(const Sound* sound, float pitch = 1);  // which may have no number
  static void PlayHigher(const Sound* sound, int semitones);         // than written
  static void PlayHigher(EffectSoundType type, int semitones);
  static void PlayOwn(AudioSource* source);  // the clip that its template gave it

  // Until stopped, or until the last of its owners is gone; at most one of each sound that has no
  // target. Behind a result only counting is heard.
  static void PlaySingleSustainMusic(EffectSoundType type, SceneObject* owner = nullptr);
  static void PlaySingleSustainMusic(const Sound* sound, SceneObject* owner);
  static void PlaySingleSustainMusic(EffectSoundType type, SceneObject* target,
                                     AudioSource* source);
  static void PlaySingleSustainMusic3D(EffectSoundType type, AudioSource* source);
  static void StopSingleSustainMusic(EffectSoundType type, SceneObject* owner = nullptr);
  static void StopSingleSustainMusic(const Sound* sound, SceneObject* owner);
  static void StopSingleSustainMusic(SceneObject* target);  // all of its own
  static void StopSingleSustainMusic3D(AudioSource* source);
  static void StopAllSustained();                          // the battle is over
  static void RemoveAudioRources_3D(SceneObject* target);  // forgets the target's source

  // Music: one piece at a time
  // What plays already plays on. A tune has several openings, which it takes in turn.
  static void PlayLoopMusic(EffectSoundType type, bool stopAll = true);
  static void PlayLoopMusic(const Sound* tune);  // which may have no number
  static void StopLoopMusic(EffectSoundType type);
  static void SlowDownMusic();                     // fades out
  static void PrepareMusic(EffectSoundType type);  // plays soon
  static void ClearAllMusic();                     // stops every sound

  // As the player's profile has them, for what plays from now on
  static void SetSwitches(bool effects, bool music);
  // The switches of the settings screen, for the sources that exist now
  static void OpenAllEffectMusic();
  static void CloseAllEffectMusic();
  static void OpenBackgroundMusic();
  static void CloseBackgroundMusic();
  static void Open3DAudio();
  static void Close3DAudio(bool forget);
  static void ControllerMute(bool mute);  // while an ad plays

  void Started() override;
  void Update() override { EndUnowned(); }
  void Destroyed() override;

 private:
  static const Sound* ClipOf(EffectSoundType type);
  static AudioSource* AddSource(const Sound* clip, bool loop, float volume, float pitch = 1);
  static void PlayOnTarget(EffectSoundType type, SceneObject* target, AudioSource* source,
                           bool loop);
  static bool PlayAtPlace(EffectSoundType type, AudioSource* source, bool loop);
  static void EndUnowned();
  static void SetEffectVolume(float volume);
  static void SetMusicVolume(float volume);
  static void Forget();
  void DeletAudioSound();
  Routine AudioEffectFadeOut();
};

// What a button sounds like.
inline void PlayClick() { EffectSoundManager::PlaySingleMusic(EffectSoundType::按钮_小); }
inline void PlayBigClick() { EffectSoundManager::PlaySingleMusic(EffectSoundType::按钮_大); }
