// Mixes everything that sounds into one stereo stream. It has no clock and no loudspeaker: time
// passes by Render, which the sound device calls from its own thread, or a test.
#pragma once
#include <array>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/audio/Limiter.h"
#include "engine/audio/SoundBank.h"
#include "engine/audio/bake/Room.h"

class Mixer {
 public:
  static constexpr size_t kBlock = Limiter::kBlock;

  using Ears = Stream::Frame;
  struct How {
    bool loop = false;
    float volume = 1;
    float pan = 0;  // -1 left to 1 right
    float pitch = 1;
    float force = 1;             // how hard it is struck, 0 to 1
    VoiceId instead = kNoVoice;  // ends for it, but rings on where the new one would be too much
  };

  Mixer();

  // kNoVoice, or what it should replace, when the sound plays too often already. A clip that is not
  // ready is waited for: a loop for ever, anything else for a moment, as it would come too late.
  VoiceId Start(const Sound& sound, std::shared_ptr<const Take> take, const How& how);
  void Stop(VoiceId voice);
  void Change(VoiceId voice, float volume, float pan);
  void BeginFight();          // nobody is there yet, and its tune begins as softly as it goes on
  void SetFight(float size);  // 0 to 1, which it is until somebody tells, or a little more

  void Render(float* stereo, size_t frames);  // frames: a multiple of kBlock

 private:
  struct Voice {
    VoiceId id;
    const Sound* sound;
    std::shared_ptr<const Take> take;
    How how;
    uint64_t born;                   // blocks
    double position = 0;             // frames of the clip
    std::unique_ptr<Stream> stream;  // of music
    Ears gain{};                     // at present; follows volume, place and music
    Ears dulled{};                   // what the ears got last, before the gain
    bool fresh = true;               // not heard yet: starts at its full gain
    bool begun = false, ending = false, over = false;
  };

  static constexpr size_t kRoomEnds = 1000;  // blocks

  std::mutex mutex_;
  std::vector<Voice> voices_;
  struct Row {
    uint64_t latest = 0;  // block of the latest start
    size_t length = 0;    // of those that followed closely
    float worn = 0;       // how often it was heard lately
    float volume = 0;     // of the latest
  };
  std::map<const Sound*, Row> started_;
  std::map<const Sound*, size_t> played_;  // music: how often
  uint64_t now_ = 0;                       // blocks
  VoiceId last_ = kNoVoice;
  float back_ = 1;    // gain of the crowd: lower while something matters more
  float ducked_ = 1;  // of the backdrop, likewise
  size_t lull_ = 0;   // blocks since something mattered more
  float usual_ = 0;   // dB by which it does so on average: no news
  float event_ = 1;   // of what matters: three giants that fall together are as loud as one
  float crowd_ = 1;   // of shots and all with them: the more there are, the softer each
  float sunk_ = 1;    // of the crowd again: lower after half a minute at full level
  float shots_ = 1;   // of those alone: lower while somebody bursts
  float fight_ = 1;   // how big it is
  float swell_ = 1;   // gain of everything by that
  float noise_ = 1;   // and again, of hits and groans under shots, and half of it of these
  float tune_ = 1;    // of the backdrop under shots
  float highs_ = 1;   // and again, of what is above its melody
  float own_ = 0;     // power of the backdrop in the last seconds,
  float others_ = 0;  // and of all else
  std::array<float, 2 * kBlock> backdrop_{};
  std::array<bake::Filter, 2> above_;  // of the backdrop, where shots sit
  std::array<bake::Filter, 2> phone_;  // of all else and the backdrop: what a phone plays
  std::array<bake::Filter, 2> warm_;   // of everything: what only headphones play
  std::array<bake::Filter, 2> air_;
  std::array<float, kBlock> sent_{};  // to the room
  bake::Room room_;
  size_t stillness_ = kRoomEnds;  // blocks since something was sent
  Limiter limiter_;

  Voice* Find(VoiceId id);
  bool IsTooMuch(const Sound& sound, const How& how) const;
  bool IsCovered(const Sound& sound, const How& how) const;
  float WornBy(const Sound& sound) const;
  void Count(const Sound& sound, const How& how);
  void Tire(Voice& voice);
  float PitchInRow(const Sound& sound) const;
  void ThinOut();
  void RenderBlock(float* stereo);
  double NextOpening(const Sound& sound);
  bool IsReady(Voice& voice);
  bool IsCrowdedOut(const Voice& voice) const;
  void StepBack();
  float Forward() const;
  void Add(Voice& voice, float* stereo);
  void AddBackdrop(float* stereo);
  void Echo(float* stereo);
  void Finish(float* stereo);
};
