/*
 * Finds clips by type, plays them through audio sources and keeps shared records of those sources,
 * by which later calls stop, fade or mute them. Started fills the dictionary that ClipOf reads;
 * until then it is empty, and AddSource without a service returns null. AddSource puts new sources
 * on the service's own object, while PlayOnTarget and PlayAtPlace work with sources that callers
 * hand in. Sustained sounds last as long as they have owners, which EndUnowned checks at each
 * update. References in the records can go empty between two cleanups, so they are tested before
 * use.
 */
#include "game/foundation/sound/EffectSoundManager.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <unordered_set>

#include "engine/audio/Audio.h"
#include "engine/object/World.h"
#include "engine/platform/AtQuit.h"
#include "engine/platform/Settings.h"
#include "engine/ui/Button.h"
#include "game/foundation/BattleEnd.h"

REGISTER(EffectSoundManager, Component)

namespace {

// The owners are a set: an object that asks twice for the same sound counts once, and a single
// stop releases it.
struct Sustained {
  Ref<AudioSource> source;
  std::unordered_set<Ref<SceneObject>> owners;  // this service for who names none
};
std::unordered_map<EffectSoundType, const Sound*> EffectSoundDic;
std::vector<Ref<AudioSource>> effectAudioRources;  // playing once
std::unordered_map<const Sound*, Sustained> sustainAudioRources;
// Tunes that gave way to another stay here with their stopped source, so that PlayLoopMusic can
// start them again without making a new one.
Map<const Sound*, Ref<AudioSource>> LoopAudioRources;
// By target.
std::unordered_map<Ref<SceneObject>, Ref<AudioSource>> AudioRources_3D;
std::vector<Ref<AudioSource>> Audio_3D_Obj;  // the callers' own
// The fade runs only while this is set. PlayLoopMusic and Forget end it by clearing the flag.
bool bStartReduceMusicVolume = false;
int latestFrame = -1;  // in which something was played once

constexpr float kCleanupSeconds = 5;
constexpr float kFadeStep = 0.015f;  // of the volume, each physics step: silent after 4 s
// Each step takes a share of what is left, so the volume alone would never reach 0. From 1 it is
// about 0.0502 after 198 steps and 0.0494 after 199, where the fade cuts it to 0.
constexpr float kFadeEnd = 0.05f;

// Whatever has no sound of its own.
void ClickUnlessHeard() {
  // Runs after a button's own action. If that action played a sound once in this frame, the plain
  // click is left out, so the two are not heard together.
  if (latestFrame != Time::frame) PlayClick();
}

// The logo is heard before a profile is read, so this device remembers the switch for effects.
constexpr const char* kSilent = "silent";
// The stored value is the reverse of the switch: 0 means that effects are on.
bool EffectsAreOn() { return Settings::Int(kSilent) == 0; }
bool isMusicOn = true;

float EffectVolume() { return EffectsAreOn() ? 1 : 0; }
float MusicVolume() { return isMusicOn ? 1 : 0; }

void SetVolume(AudioSource* source, float volume) {
  if (source) source->volume = volume;
}

// Takes null because the records may hold references whose source has already gone.
void StopAndDestroy(AudioSource* source) {
  if (!source) return;
  source->Stop();
  World::Destroy(source);
}

}  // namespace

// Forget leaves this switch alone, so the player's choice outlasts a change of service. Quitting
// puts it back to its first value.
AT_QUIT(isMusicOn = true)

void EffectSoundManager::Started() {
  // The records are static and may still hold sources of an earlier service, so they are emptied
  // before this one takes over.
  Forget();
  _Instance = this;
  AudioSource::volumeWhenShown = EffectVolume;
  Button::afterClick = ClickUnlessHeard;
  // Only an empty list is filled from the known sounds. There a sound's number is its
  // EffectSoundType value, and negative numbers are left out because they stand for no type.
  if (effectAudioStuct.empty())
    for (const Sound* sound : Audio::All())
      if (sound->number >= 0)
        effectAudioStuct.push_back({static_cast<EffectSoundType>(sound->number), sound});
  for (const EffectAudioStuct& entry : effectAudioStuct)
    EffectSoundDic[entry.ClipType] = entry.audioClip;
  CallRepeating(&EffectSoundManager::DeletAudioSound, kCleanupSeconds, kCleanupSeconds);
}

// If another service has already taken over, the records are its own, and clearing them here would
// make it lose sources that still play.
void EffectSoundManager::Destroyed() {
  if (_Instance == this) Forget();
}

void EffectSoundManager::Forget() {
  EffectSoundDic.clear();
  effectAudioRources.clear();
  sustainAudioRources.clear();
  LoopAudioRources.clear();
  AudioRources_3D.clear();
  Audio_3D_Obj.clear();
  bStartReduceMusicVolume = false;
}

const Sound* EffectSoundManager::ClipOf(EffectSoundType type) {
  const auto found = EffectSoundDic.find(type);
  return found == EffectSoundDic.end() ? nullptr : found->second;
}

// Returns null without a clip or a service. The caller has to record the source it gets, since
// stopping, volume changes and cleanup work from the records. Play comes last, when clip, loop,
// volume and pitch are set.
AudioSource* EffectSoundManager::AddSource(const Sound* clip, bool loop, float volume,
                                           float pitch) {
  if (!clip || !_Instance) return nullptr;
  auto* source = _Instance->object->Add<AudioSource>();
  source->clip = clip;
  source->loop = loop;
  source->volume = volume;
  source->pitch = pitch;
  source->Play();
  return source;
}

// Every 5 s: sources that have played out go, and so does what is left of destroyed callers.
void EffectSoundManager::DeletAudioSound() {
  // Destroying comes first and sweeping second: the sweeps below drop only references that have
  // gone empty.
  for (const Ref<AudioSource>& source : effectAudioRources)
    if (source && !source->IsPlaying()) World::Destroy(source.get());
  std::erase_if(effectAudioRources, [](const auto& source) { return !source; });
  std::erase_if(Audio_3D_Obj, [](const auto& source) { return !source; });
  std::erase_if(AudioRources_3D, [](const auto& entry) { return !entry.first || !entry.second; });
}

// ------------------------------------------------------------------------------------- effects
void EffectSoundManager::PlaySingleMusic(EffectSoundType type) { PlaySingleMusic(ClipOf(type)); }

void EffectSoundManager::PlayHigher(const Sound* sound, int semitones) {
  // Twelve semitones double the pitch: 12 gives 2, 7 gives about 1.498 and -12 gives 0.5. The cast
  // comes before the division, as whole numbers would turn 7 / 12 into 0.
  PlaySingleMusic(sound, std::exp2(static_cast<float>(semitones) / 12));
}

void EffectSoundManager::PlayHigher(EffectSoundType type, int semitones) {
  PlayHigher(ClipOf(type), semitones);
}

void EffectSoundManager::PlaySingleMusic(const Sound* sound, float pitch) {
  // Leaves before the frame is noted, so a crowd sound that is held back does not suppress a
  // button's click.
  if (sound && sound->crowd && isBattleOver) return;  // a mine's time is up
  // Noted even when the clip turns out to be missing or the effects are switched off; the click is
  // left out then too.
  latestFrame = Time::frame;
  if (AudioSource* source = AddSource(sound, false, EffectVolume(), pitch))
    effectAudioRources.push_back(source);
}

void EffectSoundManager::PlaySingleMusic(EffectSoundType type, SceneObject* target,
                                         AudioSource* source) {
  PlayOnTarget(type, target, source, false);
}

// Clip, loop and pitch stay as the source has them; only the volume follows the switch for
// effects.
void EffectSoundManager::PlayOwn(AudioSource* source) {
  if (!source || isBattleOver) return;
  source->volume = EffectVolume();
  source->Play();
}

void EffectSoundManager::PlaySingleSustainMusic(EffectSoundType type, SceneObject* owner) {
  PlaySingleSustainMusic(ClipOf(type), owner);
}

void EffectSoundManager::PlaySingleSustainMusic(const Sound* sound, SceneObject* owner) {
  const auto type = static_cast<EffectSoundType>(sound ? sound->number : -1);
  // A range test, so it relies on the order of the enum: whatever stands between these two values
  // counts as counting and is heard after the battle. A null sound gets -1 above and is turned
  // away below.
  const bool counts = type >= EffectSoundType::计数_卡片 && type <= EffectSoundType::计数_钻石;
  if (!_Instance || !sound || (isBattleOver && !counts)) return;
  Sustained& sustained = sustainAudioRources[sound];
  sustained.owners.insert(owner ? owner : _Instance->object);
  // The loop begins with the first owner; later ones only join the set. If the source has gone
  // while the record stayed, a new one is made.
  if (!sustained.source) sustained.source = AddSource(sound, true, EffectVolume());
}

void EffectSoundManager::PlaySingleSustainMusic(EffectSoundType type, SceneObject* target,
                                                AudioSource* source) {
  PlayOnTarget(type, target, source, true);
}

void EffectSoundManager::StopSingleSustainMusic(EffectSoundType type, SceneObject* owner) {
  StopSingleSustainMusic(ClipOf(type), owner);
}

// Takes away one owner only. With owners A and B, a stop from A leaves the loop playing until B
// stops it or is gone.
void EffectSoundManager::StopSingleSustainMusic(const Sound* sound, SceneObject* owner) {
  const auto found = sustainAudioRources.find(sound);
  if (found == sustainAudioRources.end()) return;
  found->second.owners.erase(owner ? owner : _Instance->object);
  EndUnowned();
}

// Owners that were destroyed without stopping their sound are dropped here, so the loop ends at
// the next update at the latest.
void EffectSoundManager::EndUnowned() {
  for (auto& [clip, sound] : sustainAudioRources) {
    std::erase_if(sound.owners, [](const Ref<SceneObject>& owner) { return !owner; });
    if (sound.owners.empty()) StopAndDestroy(sound.source);
  }
  // The records go in a second pass, after the loop above has emptied the owner sets and ended the
  // sources.
  std::erase_if(sustainAudioRources, [](const auto& entry) { return entry.second.owners.empty(); });
}

// A target keeps the source that it was first heard on.
void EffectSoundManager::PlayOnTarget(EffectSoundType type, SceneObject* target,
                                      AudioSource* source, bool loop) {
  const Sound* clip = ClipOf(type);
  if (!clip || !target) return;
  // While the first source lives, another one passed for the same target is ignored. As a target
  // has one source here, a new sound replaces the clip and loop setting of the one before, a
  // sustained one included.
  Ref<AudioSource>& remembered = AudioRources_3D[target];
  if (!remembered) remembered = source;
  if (!remembered) return;
  remembered->playsWhenShown = false;
  remembered->loop = loop;
  remembered->clip = clip;
  remembered->volume = EffectVolume();
  remembered->Play();
}

// Stops whatever the target's source is playing, once or looped, and also withdraws the target as
// owner of shared loops. Those play on if they have other owners.
void EffectSoundManager::StopSingleSustainMusic(SceneObject* target) {
  const auto found = AudioRources_3D.find(target);
  if (found != AudioRources_3D.end() && found->second) found->second->Stop();
  for (auto& [clip, sound] : sustainAudioRources) sound.owners.erase(target);
  EndUnowned();
}

// Drops only the record and does not stop the source. The next sound on this target may then bring
// a different one.
void EffectSoundManager::RemoveAudioRources_3D(SceneObject* target) {
  AudioRources_3D.erase(target);
}

// ------------------------------------------------------------------- on the callers' own sources
bool EffectSoundManager::PlayAtPlace(EffectSoundType type, AudioSource* source, bool loop) {
  const Sound* clip = ClipOf(type);
  if (!clip || !source || isBattleOver) return false;
  source->positional = true;
  source->clip = clip;
  source->loop = loop;
  // The switch acts through mute here and leaves the volume as it is. With effects off nothing
  // starts, and the false result keeps PlaySingleMusic3D from listing the source.
  source->mute = !EffectsAreOn();
  if (!source->mute) source->Play();
  return !source->mute;
}

void EffectSoundManager::PlaySingleMusic3D(EffectSoundType type, AudioSource* source) {
  if (!PlayAtPlace(type, source, false)) return;
  const Ref<AudioSource> known = source;
  // The same source may play many times, but is listed once.
  if (std::find(Audio_3D_Obj.begin(), Audio_3D_Obj.end(), known) == Audio_3D_Obj.end())
    Audio_3D_Obj.push_back(known);
}

void EffectSoundManager::PlaySingleSustainMusic3D(EffectSoundType type, AudioSource* source) {
  PlayAtPlace(type, source, true);
}

void EffectSoundManager::StopSingleSustainMusic3D(AudioSource* source) {
  if (source) source->Stop();
}

void EffectSoundManager::StopAllSustained() {
  for (const auto& [clip, sound] : sustainAudioRources) StopAndDestroy(sound.source);
  sustainAudioRources.clear();
  // Loops on the callers' own sources are not in the sustained records, so the whole world is
  // searched. Clips marked as music are spared.
  for (AudioSource* source : World::All<AudioSource>())
    if (source->loop && source->clip && !source->clip->music) source->Stop();
}

// --------------------------------------------------------------------------------------- music
void EffectSoundManager::PlayLoopMusic(EffectSoundType type, bool) { PlayLoopMusic(ClipOf(type)); }

void EffectSoundManager::PlayLoopMusic(const Sound* tune) {
  // Ends a running fade first; otherwise it would go on lowering a tune that is asked for again.
  // An unknown tune is null: the others stop and nothing starts.
  bStartReduceMusicVolume = false;
  for (const auto& [other, source] : LoopAudioRources)
    if (source && other != tune) source->Stop();
  // A faded tune still plays at volume 0, so asking for it again brings the volume back without a
  // restart. With music switched off it plays unheard, and OpenBackgroundMusic can raise it at
  // once.
  if (const Ref<AudioSource>* known = LoopAudioRources.Find(tune); known && *known) {
    (*known)->volume = MusicVolume();
    if (!(*known)->IsPlaying()) (*known)->Play();  // a second boss does not begin the song anew
  } else if (AudioSource* source = AddSource(tune, true, MusicVolume())) {
    LoopAudioRources[tune] = source;
  }
}

// Unlike a change of tune, this destroys the source and drops its record, so the next
// PlayLoopMusic makes a new source and begins anew.
void EffectSoundManager::StopLoopMusic(EffectSoundType type) {
  const Sound* tune = ClipOf(type);
  if (const Ref<AudioSource>* source = LoopAudioRources.Find(tune)) StopAndDestroy(source->get());
  LoopAudioRources.Remove(tune);
}

void EffectSoundManager::PrepareMusic(EffectSoundType type) {
  if (const Sound* clip = ClipOf(type)) Audio::Prepare(*clip);
}

void EffectSoundManager::SlowDownMusic() {
  // Set before the routine starts, since its loop runs only while the flag is true. A fade already
  // under way is stopped below, or both would lower the same volume.
  bStartReduceMusicVolume = true;
  if (!_Instance) return;
  _Instance->StopRoutine(&EffectSoundManager::AudioEffectFadeOut);  // one hand on the knob
  _Instance->StartRoutine(&EffectSoundManager::AudioEffectFadeOut);
}

// Ends when other music begins.
Routine EffectSoundManager::AudioEffectFadeOut() {
  // Chosen once, at the start. If this source goes during the fade, the reference is empty and the
  // routine merely waits for the flag to clear.
  Ref<AudioSource> playing;
  for (const auto& [type, source] : LoopAudioRources)
    if (source && source->IsPlaying()) playing = source;
  for (; bStartReduceMusicVolume; co_await NextStep()) {
    // In this loop, continue leads to the co_await in its head, so waiting without a source still
    // takes one step each time.
    if (!playing) continue;
    playing->volume -= playing->volume * kFadeStep;
    if (playing->volume > kFadeEnd) continue;
    playing->volume = 0;
    co_return;
  }
}

void EffectSoundManager::ClearAllMusic() {
  for (const auto& source : effectAudioRources) StopAndDestroy(source);
  for (const auto& [clip, sound] : sustainAudioRources) StopAndDestroy(sound.source);
  for (const auto& [type, source] : LoopAudioRources) StopAndDestroy(source);
  // These sources belong to the callers: they are stopped but not destroyed, and their records
  // stay for the next sound.
  for (const auto& [target, source] : AudioRources_3D)
    if (source) source->Stop();
  effectAudioRources.clear();
  sustainAudioRources.clear();
  LoopAudioRources.clear();
}

// ------------------------------------------------------------------------------------ switches
void EffectSoundManager::SetSwitches(bool effects, bool music) {
  // Written only on a change, and reversed: effects on is stored as 0.
  if (effects != EffectsAreOn()) Settings::Set(kSilent, !effects);
  isMusicOn = music;
}

// Changes existing sources without touching the switches; sources made later take their volume
// from EffectVolume.
void EffectSoundManager::SetEffectVolume(float volume) {
  for (const auto& source : effectAudioRources) SetVolume(source, volume);
  for (const auto& [clip, sound] : sustainAudioRources) SetVolume(sound.source, volume);
  for (const auto& [target, source] : AudioRources_3D) SetVolume(source, volume);
  for (AudioSource* source : World::All<AudioSource>())  // wind and rain
    if (source->playsWhenShown) source->volume = volume;
}

void EffectSoundManager::SetMusicVolume(float volume) {
  for (const auto& [type, source] : LoopAudioRources) SetVolume(source, volume);
}

void EffectSoundManager::OpenAllEffectMusic() { SetEffectVolume(1); }
void EffectSoundManager::CloseAllEffectMusic() { SetEffectVolume(0); }
void EffectSoundManager::OpenBackgroundMusic() { SetMusicVolume(1); }
void EffectSoundManager::CloseBackgroundMusic() { SetMusicVolume(0); }

void EffectSoundManager::Open3DAudio() {
  for (const auto& source : Audio_3D_Obj) SetVolume(source, 1);
}

void EffectSoundManager::Close3DAudio(bool forget) {
  for (const auto& source : Audio_3D_Obj) SetVolume(source, 0);
  if (forget) Audio_3D_Obj.clear();
}

// Unmuting sets the volumes that the switches call for, not those from before, so a player who had
// music off does not hear it after the mute ends.
void EffectSoundManager::ControllerMute(bool mute) {
  SetEffectVolume(mute ? 0 : EffectVolume());
  SetMusicVolume(mute ? 0 : MusicVolume());
}
