#include "engine/audio/Mixer.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <utility>

#include "engine/audio/Block.h"

namespace {

constexpr float kTooLateMs = 150;  // later a shot belongs to nothing on the screen,
constexpr float kLatePart = 0.3f;  // but what lasts longer may miss so much of its time
constexpr float kRowEndsMs = 700;  // without another
constexpr float kSilence = 0.0005f;
constexpr float kHeld = 0.7f;  // of a sound: under its end the others return
constexpr float kWarm = 110;   // hertz: what is below and
constexpr float kAir = 4000;   // above is lifted
constexpr float kLift = 1.2f;  // by the square of this, 3 dB
constexpr float kWide = 0.3f;  // by so much the sides are louder, as a screen is narrow
const float kVolumeTurn = Pace(12), kMusicTurn = Pace(250);  // volumes, and whatever is stopped
const float kCrowdTurn = Pace(2500);

using Ears = Mixer::Ears;

// Equal power: as loud on the side as in the middle, where each ear has all of it.
Ears EarsOf(float pan) {
  const float side = std::clamp(pan, -1.f, 1.f);
  return {std::sqrt(1 - side), std::sqrt(1 + side)};
}

// What one ear hears between two frames, drawn through four of them, so that a sound that is off
// pitch stays as bright.
float Between(float a, float b, float c, float d, float part) {
  return b +
         0.5f * part * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));
}

// Beyond its ends a loop goes on at the other end, anything else holds its last value.
size_t Inside(ptrdiff_t frame, ptrdiff_t size, bool loop) {
  return size_t(loop ? (frame + size) % size : std::clamp<ptrdiff_t>(frame, 0, size - 1));
}

Ears Read(const Samples& clip, double position, bool loop) {
  const ptrdiff_t size = ptrdiff_t(clip.Frames()), whole = ptrdiff_t(position);
  const float part = float(position - whole);
  const int16_t* const samples = clip.samples.data();
  const int channels = clip.channels, other = channels - 1;
  const int16_t* const b = samples + whole * channels;
  if (part == 0) return {float(b[0]), float(b[other])};
  const bool inner = whole > 0 && whole + 2 < size;
  const int16_t* const a =
      inner ? b - channels : samples + Inside(whole - 1, size, loop) * channels;
  const int16_t* const c =
      inner ? b + channels : samples + Inside(whole + 1, size, loop) * channels;
  const int16_t* const d =
      inner ? c + channels : samples + Inside(whole + 2, size, loop) * channels;
  const float left = Between(a[0], b[0], c[0], d[0], part);
  return {left, other ? Between(a[1], b[1], c[1], d[1], part) : left};
}

}  // namespace

Mixer::Mixer() {
  for (bake::Filter& ear : warm_) ear.Tune(kWarm, 0.7);
  for (bake::Filter& ear : air_) ear.Tune(kAir, 0.7);
}

VoiceId Mixer::Start(const Sound& sound, std::shared_ptr<const Take> take, const How& how) {
  std::lock_guard lock(mutex_);
  Voice* const before = Find(how.instead);
  if (before) before->ending = true;
  if (!how.loop && !priority_.Admits(sound, how.volume, CountOf(sound, how.volume))) {
    if (!before || before->how.loop) return kNoVoice;
    before->ending = false;
    return before->id;
  }
  if (++last_ == kNoVoice) ++last_;
  priority_.Began(sound, how.volume);
  voices_.push_back({last_, &sound, std::move(take), how, now_});
  voices_.back().how.pitch *= PitchInRow(sound);
  return last_;
}

void Mixer::Stop(VoiceId id) {
  std::lock_guard lock(mutex_);
  if (Voice* voice = Find(id)) voice->ending = true;
}

void Mixer::Change(VoiceId id, float volume, float pan) {
  std::lock_guard lock(mutex_);
  if (Voice* voice = Find(id)) {
    voice->how.volume = volume;
    voice->how.pan = pan;
  }
}

void Mixer::SetCrowd(float decibels, bool atOnce) {
  std::lock_guard lock(mutex_);
  wanted_ = std::pow(10.f, decibels / 20);
  if (atOnce) crowd_ = wanted_;
}

void Mixer::Render(float* stereo, size_t frames) {
  assert(frames % kBlock == 0);
  std::lock_guard lock(mutex_);
  for (size_t at = 0; at < frames; at += kBlock) RenderBlock(stereo + 2 * at);
}

Mixer::Voice* Mixer::Find(VoiceId id) {
  for (Voice& voice : voices_)
    if (voice.id == id) return &voice;
  return nullptr;
}

int Mixer::CountOf(const Sound& sound, float volume) const {
  return int(std::count_if(voices_.begin(), voices_.end(), [&](const Voice& voice) {
    return voice.sound == &sound && !voice.ending && voice.how.volume >= volume;
  }));
}

// Coins that are picked up one after another climb.
float Mixer::PitchInRow(const Sound& sound) {
  if (sound.climb.empty()) return 1;
  Row& row = rows_[&sound];
  const bool goesOn = row.length > 0 && float(now_ - row.latest) * kBlockMs < kRowEndsMs;
  const size_t step = goesOn ? std::min(row.length, sound.climb.size()) : 0;
  row = {now_, step + 1};
  return step == 0 ? 1 : std::exp2(sound.climb[step - 1] / 12);
}

void Mixer::RenderBlock(float* stereo) {
  std::fill_n(stereo, 2 * kBlock, 0.f);
  priority_.Pass(HighestRank());
  crowd_ += (wanted_ - crowd_) * kCrowdTurn;
  for (Voice& voice : voices_)
    if (IsReady(voice)) Add(voice, stereo);
  std::erase_if(voices_, [](const Voice& voice) { return voice.over; });
  Echo(stereo);
  Finish(stereo);
  limiter_.Process(stereo);
  ++now_;
}

// Who comes back to a tune does not hear the same first bars each time.
double Mixer::NextOpening(const Sound& sound) {
  if (sound.openings.empty()) return 0;
  return sound.openings[played_[&sound]++ % sound.openings.size()];
}

bool Mixer::IsReady(Voice& voice) {
  if (voice.begun) return true;
  voice.begun = voice.take->ready;
  if (!voice.begun) {
    const float patience = std::max(kTooLateMs, kLatePart * 1000 * voice.sound->length);
    voice.over = voice.ending || (!voice.how.loop && (now_ - voice.born) * kBlockMs > patience);
    return false;
  }
  if (!voice.take->piece.empty())
    voice.stream =
        std::make_unique<Stream>(voice.take->piece, voice.how.loop, NextOpening(*voice.sound));
  voice.over = voice.stream ? voice.stream->IsOver() : voice.take->clip.Frames() < 4;
  return !voice.over;
}

// Loops are never dropped, as they would be missing later on: of too many the first are heard.
bool Mixer::IsCrowdedOut(const Voice& voice) const {
  int before = 0;
  for (const Voice* other = voices_.data(); other != &voice; ++other)
    before += other->sound == voice.sound && !other->ending;
  return voice.how.loop && before >= voice.sound->most;
}

// Music always plays, so nothing gives way to it.
float Mixer::HighestRank() const {
  float highest = 0;
  for (const Voice& voice : voices_) {
    const bool isHeard = voice.begun && !voice.ending && voice.how.volume > 0;
    if (!voice.sound->rank || voice.sound->music || !isHeard) continue;
    const bool fades = !voice.how.loop && voice.position > kHeld * voice.take->clip.Frames();
    if (!fades) highest = std::max(highest, *voice.sound->rank + voice.how.raised);
  }
  return highest;
}

void Mixer::Add(Voice& voice, float* stereo) {
  const bool silent = voice.ending || IsCrowdedOut(voice);
  const float strength = voice.how.volume * voice.how.force;
  const float level =
      priority_.GainOf(*voice.sound, voice.how.raised) * (voice.sound->crowd ? crowd_ : 1);
  const float volume = silent ? 0 : strength * level / 32768;
  const Ears ears = EarsOf(voice.how.pan), wanted{ears.left * volume, ears.right * volume};
  const bool fresh = std::exchange(voice.fresh, false);
  if (fresh && !voice.stream) voice.gain = wanted;  // a tune may begin in the middle of a wave
  const float pace = (fresh ? 1 : voice.sound->music ? kMusicTurn : kVolumeTurn) / kBlock;
  const Ears step{(wanted.left - voice.gain.left) * pace, (wanted.right - voice.gain.right) * pace};

  // What is far away or struck less hard is not only softer, but also duller.
  const float clear = std::sqrt(std::clamp(strength, 0.01f, 1.f));
  const float room = voice.sound->room / std::sqrt(std::max(voice.how.volume, 0.05f)) / 4;

  const Samples& clip = voice.take->clip;
  for (size_t i = 0; i < kBlock && !voice.over; ++i) {
    const Ears heard =
        voice.stream ? voice.stream->Next() : Read(clip, voice.position, voice.how.loop);
    voice.dulled.left += clear * (heard.left - voice.dulled.left);
    voice.dulled.right += clear * (heard.right - voice.dulled.right);
    const float left = voice.dulled.left * (voice.gain.left += step.left);
    const float right = voice.dulled.right * (voice.gain.right += step.right);
    stereo[2 * i] += left;
    stereo[2 * i + 1] += right;
    sent_[i] += room * (left + right);
    if (voice.stream) {
      voice.over = voice.stream->IsOver();
      continue;
    }
    voice.position += voice.how.pitch;
    if (voice.position < clip.Frames()) continue;
    voice.position -= clip.Frames();
    voice.over = !voice.how.loop;
  }
  if (voice.ending && std::max(voice.gain.left, voice.gain.right) * 32768 < kSilence)
    voice.over = true;
}

// One room for all of them, so that what is short and dry still has a tail, and takes up no voice
// with it. The farther away a thing is, the more of it comes back from the houses.
void Mixer::Echo(float* stereo) {
  const bool isStill = std::all_of(sent_.begin(), sent_.end(), [](float x) { return x == 0; });
  stillness_ = isStill ? stillness_ + 1 : 0;
  if (stillness_ > kRoomEnds) return;
  for (size_t i = 0; i < kBlock; ++i) {
    const auto heard = room_.Push(std::exchange(sent_[i], 0.f));
    stereo[2 * i] += float(heard[0]);
    stereo[2 * i + 1] += float(heard[1]);
  }
}

// Each sound is made to be heard on a phone, so that all of them together crowd the middle:
// headphones play what is around it as well.
void Mixer::Finish(float* stereo) {
  std::array<float, 2 * kBlock> heard;
  std::copy_n(stereo, 2 * kBlock, heard.begin());
  for (size_t i = 0; i < 2 * kBlock; ++i) {
    bake::Filter &warm = warm_[i % 2], &air = air_[i % 2];
    const float aside = kWide * (heard[i] - heard[i ^ 1]) / 2;
    warm.Push(heard[i] + aside);
    air.Push(kLift * kLift * warm.low + kLift * warm.band + warm.high);
    stereo[i] = float(air.low + kLift * air.band + kLift * kLift * air.high);
  }
}
