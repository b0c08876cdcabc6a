#include "engine/audio/AudioSource.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/object/World.h"

REGISTER(AudioSource, Component)

namespace {

constexpr float kFull = 16;     // metres around the ear in which everything is equally loud
constexpr float kAside = 2.5f;  // metres to the side that pan half as far as it goes
constexpr float kWidest = 0.9f;

// The ear stands on the ground where the camera looks, as the squad does, not up at the camera.
struct Ear {
  vec3 place, right;
};
const Ear* FindEar() {
  static Ear ear;
  static int frame = -1;
  static bool found = false;
  if (std::exchange(frame, Time::frame) == Time::frame) return found ? &ear : nullptr;
  const SceneObject* camera = World::FirstWithTag("MainCamera");
  found = camera != nullptr;
  if (!found) return nullptr;
  const vec3 from = camera->Position(), look = camera->Forward();
  ear.place = look.y < -0.1f ? from - look * (from.y / look.y) : from;
  ear.right = camera->Right();
  return &ear;
}

}  // namespace

AudioSource::Heard AudioSource::HowHeard() const {
  const bool isHeld = Time::paused && loop && clip && !clip->music;  // a pause does not hum on
  const float own = mute || isHeld ? 0 : volume;
  const Ear* ear = positional ? FindEar() : nullptr;
  if (!ear) return {own, 0};
  const vec3 way = object->Position() - ear->place;
  const float aside = dot(way, ear->right), side = aside / (std::abs(aside) + kAside);
  const float near = kFull / std::max(kFull, length(way));
  return {own * near * near, kWidest * side};
}

void AudioSource::Play() {
  if (!clip || !object->IsVisible()) return Stop();
  const Heard heard = HowHeard();
  voice_ = Audio::Start(*clip, {.loop = loop,
                                .volume = heard.volume,
                                .pan = heard.pan,
                                .pitch = pitch,
                                .raised = raised,
                                .instead = voice_});
  playing_ = true;
  end_ = Time::unscaledNow + clip->length;
}

void AudioSource::PlayOnce(const Sound* sound) {
  if (!sound || !object->IsVisible()) return;
  const Heard heard = HowHeard();
  Audio::Start(*sound, {false, heard.volume, heard.pan, pitch});
}

void AudioSource::Stop() {
  playing_ = false;
  Audio::Stop(std::exchange(voice_, kNoVoice));
}

bool AudioSource::IsPlaying() const { return playing_ && (loop || Time::unscaledNow < end_); }

void AudioSource::Enabled() {
  if (!playsWhenShown) return;
  volume = volumeWhenShown();
  Play();
}

void AudioSource::LateUpdate() {
  if (!voice_ && playing_ && loop && Audio::IsOpen()) Play();  // began before there was an ear
  if (!voice_) return;
  if (!IsPlaying()) return void(voice_ = kNoVoice);
  const Heard heard = HowHeard();
  Audio::Change(voice_, heard.volume, heard.pan);
}
