#include "engine/audio/Mixer.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <utility>

namespace {

constexpr float kBlockMs = 1000.f * Mixer::kBlock / Samples::kRate;
constexpr float kTooLateMs = 150;  // later a shot belongs to nothing on the screen,
constexpr float kLatePart = 0.3f;  // but what lasts longer may miss so much of its time
constexpr float kRowEndsMs = 700;  // without another
constexpr float kSilence = 0.0005f;
constexpr float kUnheard = 0.03f;    // volume of one of many
constexpr float kLeads = 0.9f;       // volume: the captain's own gun
constexpr float kCoversMs = 100;     // a louder shot covers what begins so soon after it
constexpr float kOutweighs = 0.7f;   // so much of a clip: under its end the others return
constexpr float kBurstMs = 80;       // a kill or a blast: so long shots step back for it
constexpr float kLullMs = 150;       // between two words: too short for the others to return
constexpr float kLoudCrowd = 2;      // shots: more of them together are no louder
constexpr int kMostOfCrowd = 5;      // voices: one more ends what is heard most often
constexpr float kWornMs = 2500;      // until a sound is mostly new again
constexpr float kMostTired = 3;      // times: then a cry gets no softer
constexpr float kRare = 0.5f;        // of another's plays, within the time in which it wears
constexpr float kShotsWorth = 4;     // times what noise is that plays as often
constexpr float kUnderFire = 0.75f;  // of the backdrop is left at least,
constexpr float kCloser = 2.2f;      // and so much at most, to keep up with what else sounds:
constexpr float kBelow = 0.8f;       // no farther below it than this,
constexpr float kHighsLeft = 0.2f;   // but of its highs so little
constexpr float kHighs = 5500;       // hertz: where shots sit
constexpr float kPhone = 500;        // hertz: a phone plays nothing below
constexpr float kWarm = 110;         // hertz: what is below and
constexpr float kAir = 4000;         // above is lifted
constexpr float kLift = 1.2f;        // by the square of this, 3 dB
constexpr float kWide = 0.3f;        // by so much the sides are louder, as a screen is narrow
constexpr float kCrammed = 0.85f;    // of the echo is gone in the biggest fight,
constexpr float kRings = 0.4f;       // but of a kill's, a blast's or a giant's only so much
constexpr float kSkirmish = 3.5f;    // dB by which all is softer in the smallest fight,
constexpr float kScuffle = 6;        // and hits and groans once more, shots by half of it
constexpr float kTiring = 0.0035f;   // power: what is above it for half a minute sinks
constexpr float kHeldBack = 0.8f;    // of the crowd is heard as a fight begins

// The part of a way that is gone each block, when most of it shall be gone after so many ms.
float Pace(float ms) { return 1 - std::exp(-3 * kBlockMs / ms); }
const float kStepBack = Pace(80), kReturn = Pace(300), kSwell = Pace(2500), kDuck = Pace(900),
            kLately = Pace(30000), kMakeWay = Pace(10), kCloseUp = Pace(80);
const float kVolumeTurn = Pace(12), kMusicTurn = Pace(250);  // volumes, and whatever is stopped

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
  for (bake::Filter& ear : above_) ear.Tune(kHighs, 0.6);
  for (bake::Filter& ear : phone_) ear.Tune(kPhone, 0.7);
  for (bake::Filter& ear : warm_) ear.Tune(kWarm, 0.7);
  for (bake::Filter& ear : air_) ear.Tune(kAir, 0.7);
}

VoiceId Mixer::Start(const Sound& sound, std::shared_ptr<const Take> take, const How& how) {
  std::lock_guard lock(mutex_);
  Voice* const before = Find(how.instead);
  if (before) before->ending = true;
  if (!how.loop && (IsTooMuch(sound, how) || IsCovered(sound, how))) {
    if (!before || before->how.loop) return kNoVoice;
    before->ending = false;
    return before->id;
  }
  if (++last_ == kNoVoice) ++last_;
  Count(sound, how);
  voices_.push_back({last_, &sound, std::move(take), how, now_});
  voices_.back().how.pitch *= PitchInRow(sound);
  Tire(voices_.back());
  if (sound.crowd && !how.loop) {
    const float follows = 2 * (1 - how.volume);  // the captain's gun leads
    voices_.back().how.force *= std::pow(10.f, follows * sound.apart / 20);
    ThinOut();
  }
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

void Mixer::SetFight(float size) {
  std::lock_guard lock(mutex_);
  fight_ = size;
}

void Mixer::BeginFight() {
  std::lock_guard lock(mutex_);
  fight_ = 0;
  sunk_ = kHeldBack;  // or its first wave would be the loudest
  swell_ = std::pow(10.f, -kSkirmish / 20);
  tune_ = Forward();
}

// Of a tune that nobody shoots over: on a calm street it is nearly as loud as in the menu.
float Mixer::Forward() const { return 1 / std::sqrt(swell_); }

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

// What is softer is not in the way: the captain's shot is heard over his comrade's with the same
// gun. All but his have longer gaps the less they pause: fewer of them, but each in full.
bool Mixer::IsTooMuch(const Sound& sound, const How& how) const {
  const auto latest = started_.find(&sound);
  const float lately = sound.crowd ? std::max(WornBy(sound) - 1, 1.f) : 1;
  const float gap = sound.gap * std::pow(lately, sound.noise ? 1 : 6 * (1 - how.volume));
  if (latest != started_.end() && latest->second.volume >= how.volume &&
      (now_ - latest->second.latest) * kBlockMs < gap)
    return true;
  const auto same = [&](const Voice& voice) {
    return voice.sound == &sound && !voice.ending && voice.how.volume >= how.volume;
  };
  return std::count_if(voices_.begin(), voices_.end(), same) >= sound.most;
}

// A follower's shot right behind the captain's only blurs it, unless it is a rare one, and what is
// too far away to be heard takes the place of what is near.
bool Mixer::IsCovered(const Sound& sound, const How& how) const {
  if (!sound.crowd || how.volume == 0) return false;
  const auto covers = [&](const Voice& voice) {
    return voice.sound->crowd && !voice.sound->noise && !voice.how.loop && !voice.ending &&
           voice.how.volume > how.volume && (now_ - voice.born) * kBlockMs < kCoversMs &&
           WornBy(sound) > kRare * WornBy(*voice.sound);
  };
  return how.volume < kUnheard ||
         (!sound.noise && std::any_of(voices_.begin(), voices_.end(), covers));
}

// How often it would have been heard lately if it played now.
float Mixer::WornBy(const Sound& sound) const {
  const auto row = started_.find(&sound);
  if (row == started_.end()) return 1;
  return 1 + row->second.worn * std::exp(-float(now_ - row->second.latest) * kBlockMs / kWornMs);
}

void Mixer::Count(const Sound& sound, const How& how) {
  const float worn = WornBy(sound);
  Row& row = started_[&sound];
  const bool goesOn = row.length > 0 && float(now_ - row.latest) * kBlockMs < kRowEndsMs;
  row = {now_, goesOn ? row.length + 1 : 1, worn, how.volume};
}

// Who cries again and again is hoarse: softer and lower, so that a lost fight is not all shrieks.
// Of elites that fall together the first one cries in full.
void Mixer::Tire(Voice& voice) {
  if (voice.sound->tires == 0) return;
  float tired = -1;  // this one
  for (const auto& [sound, row] : started_)
    if (sound->kind == voice.sound->kind) tired += WornBy(*sound) - 1;
  tired = std::min(tired, kMostTired);
  voice.how.force *= std::pow(10.f, -tired * voice.sound->tires / 20);
  voice.how.pitch *= std::exp2(-tired / 12);
}

// Coins that are picked up one after another climb.
float Mixer::PitchInRow(const Sound& sound) const {
  const size_t step = std::min(started_.at(&sound).length - 1, sound.climb.size());
  return step == 0 ? 1 : std::exp2(sound.climb[step - 1] / 12);
}

// A rare sound tells more than one more shot, a shot or a burst more than one more hit. What has
// just begun is left alone, or a steady gun would stumble: its last shot has ended for this one.
void Mixer::ThinOut() {
  const auto worth = [&](const Voice& voice) {
    return (voice.sound->noise && voice.sound->hush == 0 ? 1 : kShotsWorth) /
           started_[voice.sound].worn;
  };
  int crowd = 0;
  Voice* common = nullptr;
  for (Voice& voice : voices_) {
    if (!voice.sound->crowd || voice.how.loop || voice.ending) continue;
    ++crowd;
    if ((now_ - voice.born) * kBlockMs < kBurstMs) continue;
    if (!common || worth(voice) < worth(*common)) common = &voice;
  }
  if (common && crowd > kMostOfCrowd) common->ending = true;
}

void Mixer::RenderBlock(float* stereo) {
  std::fill_n(stereo, 2 * kBlock, 0.f);
  StepBack();
  for (Voice& voice : voices_)
    if (IsReady(voice)) Add(voice, stereo);
  std::erase_if(voices_, [](const Voice& voice) { return voice.over; });
  AddBackdrop(stereo);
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
  if (!voice.take->piece.empty()) {
    voice.stream =
        std::make_unique<Stream>(voice.take->piece, voice.how.loop, NextOpening(*voice.sound));
    tune_ = std::min(tune_, 1.f);  // it may be louder than the one before
    own_ = std::max(own_, kBelow * kBelow * others_);
  }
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

void Mixer::StepBack() {
  float hush = 0, hushes = 0, duck = 0, shots = 0, burst = 0;
  for (const Voice& voice : voices_) {
    if (!voice.begun || voice.ending || voice.how.volume == 0) continue;
    const bool fades = !voice.how.loop && voice.position > kOutweighs * voice.take->clip.Frames();
    if (voice.sound->crowd)
      burst = std::max(burst, (now_ - voice.born) * kBlockMs < kBurstMs ? voice.sound->hush : 0);
    else if (!fades) {
      const float weight = voice.how.force * voice.how.force;  // a tired cry pushes less
      hush = std::max(hush, weight * voice.sound->hush), hushes += weight * voice.sound->hush;
      duck = std::max(duck, weight * voice.sound->duck);
    }
    shots += voice.sound->crowd && !voice.sound->noise && !fades;
  }
  const auto turn = [](float& gain, float wanted, float back) {
    gain += (wanted - gain) * (wanted < gain ? kStepBack : back);
  };
  const float asOne = hush > 0 ? std::sqrt(hush / hushes) : 1;
  turn(event_, asOne, kSwell);
  usual_ += (hush - usual_) * kLately;
  const float push = std::max(hush - usual_, 0.f);
  lull_ = hush > 0 ? 0 : lull_ + 1;
  if (lull_ == 0 || lull_ * kBlockMs > kLullMs) {
    turn(back_, std::pow(10.f, -push / 20), kReturn);
    turn(ducked_, std::pow(10.f, -duck / 20), kReturn);
  }
  const float forBurst = std::pow(10.f, -burst / 20);
  shots_ += (forBurst - shots_) * (burst > 0 ? kMakeWay : kCloseUp);
  turn(crowd_, std::sqrt(kLoudCrowd / std::max(kLoudCrowd, shots)), kReturn);
  const auto inFight = [&](float decibels) { return std::pow(10.f, (fight_ - 1) * decibels / 20); };
  swell_ += (inFight(kSkirmish) - swell_) * kSwell;
  const float heard = swell_ / std::max(fight_, 1.f);  // towards a boss's fall nothing sinks
  sunk_ += (kTiring / std::max(heard * heard * others_, kTiring) - sunk_) * kLately;
  const auto leaveRoom = [&](float& gain, float left, float alone) {  // no pumping
    gain += shots > 0 ? (left - gain) * kDuck : (alone - gain) * kSwell;
  };
  leaveRoom(tune_,
            std::clamp(kBelow * std::sqrt(others_ / std::max(own_, kSilence * kSilence)),
                       kUnderFire, kCloser),
            Forward());
  leaveRoom(highs_, kHighsLeft, 1);
  turn(noise_, shots > 0 ? inFight(kScuffle) : 1, kSwell);
}

void Mixer::Add(Voice& voice, float* stereo) {
  const bool silent = voice.ending || IsCrowdedOut(voice);
  const float hush = voice.sound->hush;  // what matters less steps back for what matters more
  const bool isOwnGun = !voice.sound->noise && voice.how.volume > kLeads;
  const float back =
      voice.sound->backdrop ? ducked_
      : voice.sound->crowd  ? back_ * (isOwnGun ? std::sqrt(sunk_) : sunk_) * crowd_ *
                                 (voice.sound->noise ? noise_ : shots_ * std::sqrt(noise_))
      : hush > 0 ? std::min(1.f, back_ * std::pow(10.f, hush / 20)) * event_ / std::sqrt(swell_)
                 : 1;
  float* const into = voice.sound->backdrop ? backdrop_.data() : stereo;
  const float strength = voice.how.volume * voice.how.force;
  const float volume = silent ? 0 : strength * back / 32768;
  const Ears ears = EarsOf(voice.how.pan), wanted{ears.left * volume, ears.right * volume};
  const bool fresh = std::exchange(voice.fresh, false);
  if (fresh && !voice.stream) voice.gain = wanted;  // a tune may begin in the middle of a wave
  const float pace = (fresh ? 1 : voice.sound->music ? kMusicTurn : kVolumeTurn) / kBlock;
  const Ears step{(wanted.left - voice.gain.left) * pace, (wanted.right - voice.gain.right) * pace};

  // What is far away or struck less hard is not only softer, but also duller.
  const float clear = std::sqrt(std::clamp(strength, 0.01f, 1.f));
  const float echo = 1 - (hush > 0 ? kRings : kCrammed) * std::min(fight_, 1.f);
  const float room = echo * voice.sound->room / std::sqrt(std::max(voice.how.volume, 0.05f)) / 2;

  const Samples& clip = voice.take->clip;
  for (size_t i = 0; i < kBlock && !voice.over; ++i) {
    const Ears heard =
        voice.stream ? voice.stream->Next() : Read(clip, voice.position, voice.how.loop);
    voice.dulled.left += clear * (heard.left - voice.dulled.left);
    voice.dulled.right += clear * (heard.right - voice.dulled.right);
    const float left = voice.dulled.left * (voice.gain.left += step.left);
    const float right = voice.dulled.right * (voice.gain.right += step.right);
    into[2 * i] += left;
    into[2 * i + 1] += right;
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

// Under fire a tune keeps its bass, its drums and its melody; what is above leaves room for shots.
void Mixer::AddBackdrop(float* stereo) {
  const auto listen = [](float& power, bake::Filter& ear, const float* heard) {
    float now = 0;
    for (size_t i = 0; i < kBlock; ++i) {
      ear.Push(heard[2 * i] + heard[2 * i + 1]);
      now += float(ear.high * ear.high) / kBlock;
    }
    power += (now - power) * kSwell;
  };
  listen(others_, phone_[0], stereo);
  listen(own_, phone_[1], backdrop_.data());
  for (size_t i = 0; i < 2 * kBlock; ++i) {
    const float heard = tune_ * std::exchange(backdrop_[i], 0.f);
    above_[i % 2].Push(heard);
    stereo[i] += heard - (1 - highs_) * float(above_[i % 2].band);
  }
}

// One room for all of them, so that what is short and dry still has a tail, and takes up no voice
// with it. The farther away a thing is, the more of it comes back from the houses; a horde swallows
// it, so that shots stay apart.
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
    warm.Push((heard[i] + aside) * swell_);
    air.Push(kLift * kLift * warm.low + kLift * warm.band + warm.high);
    stereo[i] = float(air.low + kLift * air.band + kLift * kLift * air.high);
  }
}
