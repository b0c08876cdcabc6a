// Plays one sound at a time for its object. What it answers follows from the sound's written length
// and the unscaled time, so it is the same with and without a loudspeaker.
#pragma once
#include "engine/audio/Sound.h"
#include "engine/object/Component.h"

class AudioSource : public Component {
 public:
  const Sound* clip = nullptr;  // none: silence
  float volume = 1;             // may change while it plays, as may mute
  float pitch = 1;              // of what begins to play: half of it is an octave lower
  float raised = 0;             // dB above the rank of its kind, see Priority
  bool loop = false;
  bool mute = false;
  bool playsWhenShown = false;
  bool positional = false;  // heard from where the object is, seen by the main camera
  static inline float (*volumeWhenShown)() = [] { return 1.f; };  // as the player's switch says
  FIELDS(clip, volume, pitch, loop, mute, playsWhenShown, positional)
  OPERATIONS(Play, Stop)

  void Play();                        // from the start
  void PlayOnce(const Sound* sound);  // on top of what it plays
  void Stop();
  bool IsPlaying() const;  // also in a pause, and when nobody hears it

  void Enabled() override;
  void LateUpdate() override;
  void Hidden() override { Stop(); }
  void Destroyed() override { Stop(); }
  bool GoesOnInPause() const override { return true; }

 private:
  VoiceId voice_ = kNoVoice;
  bool playing_ = false;
  double end_ = 0;  // unscaled time

  struct Heard {
    float volume, pan;
  };
  Heard HowHeard() const;
};
