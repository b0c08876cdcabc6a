#include "engine/audio/Audio.h"

#include <SDL_error.h>

#include <algorithm>
#include <optional>
#include <random>
#include <unordered_map>

#include "engine/audio/Loudspeaker.h"
#include "engine/object/World.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"

namespace {

constexpr float kUneven = 0.25f;  // nobody shoots or groans twice with the same force
constexpr double kBlockSeconds = double(Mixer::kBlock) / Samples::kRate;

std::vector<SoundRecorder*> recorders;

struct Output {
  Mixer mixer;
  std::unique_ptr<Loudspeaker> loudspeaker;
};

struct Studio {
  SoundBank bank{ContentPath("sound"), CacheFolder() / "sound"};
  std::optional<Output> output;  // falls silent before its sounds go
};
Studio& TheStudio() {
  static auto* studio = new Studio;  // outlives every static that its threads may still use
  return *studio;
}

// What the ear gets is no rule of the game, so it draws from a chance of its own.
float Unit() {
  static std::minstd_rand chance(1);
  return std::uniform_real_distribution<float>(0, 1)(chance);
}

int DrawTake(const Sound& sound) {
  static std::unordered_map<const Sound*, int> latest;
  if (sound.takes == 1) return 0;
  int& take = latest.try_emplace(&sound, sound.takes - 1).first->second;
  const int further = 1 + std::min(int(Unit() * (sound.takes - 1)), sound.takes - 2);
  return take = (take + further) % sound.takes;  // any but the latest
}

bool FindLoudspeaker() {
  Studio& studio = TheStudio();
  studio.output.emplace();
  studio.output->loudspeaker = std::make_unique<Loudspeaker>(studio.output->mixer);
  const bool isFound = studio.output->loudspeaker->WasFound();
  if (isFound)
    studio.bank.PrepareAll();
  else
    studio.output.reset();
  return isFound;
}

}  // namespace

void Audio::Open() {
  if (!FindLoudspeaker()) Info("Audio", "no sound: {}", SDL_GetError());
}

bool Audio::IsOpen() { return TheStudio().output.has_value(); }

void Audio::Close() {
  TheStudio().output.reset();
  TheStudio().bank.Stop();
}
void Audio::Pause(bool pause) {
  if (auto& output = TheStudio().output; output && output->loudspeaker)
    output->loudspeaker->Pause(pause);
}

void Audio::Follow() {
  auto& output = TheStudio().output;
  const bool isHeard = output && (!output->loudspeaker || output->loudspeaker->IsOpen());
  if (isHeard || !Loudspeaker::IsAnyThere()) return;
  if (!output) return void(FindLoudspeaker());
  auto another = std::make_unique<Loudspeaker>(output->mixer);
  if (another->IsOpen()) output->loudspeaker = std::move(another);  // until then time passes
}

void Audio::RecordOn(std::vector<float>& tape) {
  static std::vector<float>* rolling = nullptr;
  static double heard = 0;  // seconds that are not on the tape yet
  static const auto roll = [] {
    TheStudio().bank.WaitUntilPrepared();
    for (heard += Time::unscaledDelta; heard >= kBlockSeconds; heard -= kBlockSeconds) {
      rolling->resize(rolling->size() + 2 * Mixer::kBlock);
      TheStudio().output->mixer.Render(&*rolling->end() - 2 * Mixer::kBlock, Mixer::kBlock);
    }
  };
  TheStudio().output.emplace();
  if (!std::exchange(rolling, &tape)) World::AtPhase(Phase::Input, roll);
}

const Sound* Audio::Find(const std::string& name) { return TheStudio().bank.Find(name); }
std::vector<const Sound*> Audio::All() { return TheStudio().bank.All(); }

VoiceId Audio::Start(const Sound& sound, Mixer::How how) {
  Studio& studio = TheStudio();
  VoiceId voice = kNoVoice;
  if (studio.output) {
    if (!how.loop) how.pitch *= 1 + sound.vary / 100 * (2 * Unit() - 1);
    if (!how.loop && sound.crowd) how.force = 1 - kUneven * Unit();
    voice = studio.output->mixer.Start(sound, studio.bank.Get(sound, DrawTake(sound)), how);
    if (voice == how.instead) return voice;  // dropped, as too many of them play
  }
  for (SoundRecorder* recorder : recorders) recorder->names.push_back(sound.name);
  return voice;
}

void Audio::Change(VoiceId voice, float volume, float pan) {
  if (voice && TheStudio().output) TheStudio().output->mixer.Change(voice, volume, pan);
}

void Audio::Stop(VoiceId voice) {
  if (voice && TheStudio().output) TheStudio().output->mixer.Stop(voice);
}

void Audio::SetCrowd(float decibels, bool atOnce) {
  if (TheStudio().output) TheStudio().output->mixer.SetCrowd(decibels, atOnce);
}

void Audio::Prepare(const Sound& sound) {
  if (TheStudio().output) TheStudio().bank.Get(sound, 0);
}

std::unique_ptr<Sound> Sound::Read(const std::string& path) {
  const Sound* sound = Audio::Find(path.substr(path.rfind('/') + 1));
  return sound ? std::make_unique<Sound>(*sound) : nullptr;
}

SoundRecorder::SoundRecorder() { recorders.push_back(this); }
SoundRecorder::~SoundRecorder() { std::erase(recorders, this); }
int SoundRecorder::Count(const std::string& name) const {
  return int(std::count(names.begin(), names.end(), name));
}
