// Mixes everything that sounds into one stereo stream. It has no clock and no loudspeaker: time
// passes by Render, which the sound device calls from its own thread, or a test.
#pragma once
#include <array>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/audio/Limiter.h"
#include "engine/audio/Priority.h"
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
    float raised = 0;            // dB above the rank of its kind
    VoiceId instead = kNoVoice;  // ends for it, but rings on where the new one would be too much
  };

  Mixer();

  // kNoVoice, or what it should replace, when the sound plays too often already. A clip that is not
  // ready is waited for: a loop for ever, anything else for a moment, as it would come too late.
  VoiceId Start(const Sound& sound, std::shared_ptr<const Take> take, const How& how);
  void Stop(VoiceId voice);
  void Change(VoiceId voice, float volume, float pan);
  void SetCrowd(float decibels, bool atOnce = false);  // how loud it is; else within seconds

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
  };
  std::map<const Sound*, Row> rows_;       // of those that climb
  std::map<const Sound*, size_t> played_;  // music: how often
  uint64_t now_ = 0;                       // blocks
  VoiceId last_ = kNoVoice;
  Priority priority_;
  float crowd_ = 1, wanted_ = 1;      // gain of the crowd, now and soon
  std::array<bake::Filter, 2> warm_;  // of everything: what only headphones play
  std::array<bake::Filter, 2> air_;
  std::array<float, kBlock> sent_{};  // to the room
  bake::Room room_;
  size_t stillness_ = kRoomEnds;  // blocks since something was sent
  Limiter limiter_;

  Voice* Find(VoiceId id);
  int CountOf(const Sound& sound, float volume) const;  // heard and at least as loud
  float PitchInRow(const Sound& sound);
  void RenderBlock(float* stereo);
  double NextOpening(const Sound& sound);
  bool IsReady(Voice& voice);
  bool IsCrowdedOut(const Voice& voice) const;
  float HighestRank() const;
  void Add(Voice& voice, float* stereo);
  void Echo(float* stereo);
  void Finish(float* stereo);
};
