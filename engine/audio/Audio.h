// The game's sound as a whole: all sounds, the mixer and the loudspeaker. Until Open, or without a
// device, everything plays in silence; the rules of the game can't tell the difference. Nobody
// waits for the device: a sound server that hangs is as good as none.
#pragma once
#include <string>
#include <vector>

#include "engine/audio/Mixer.h"

namespace Audio {

void Open();  // looks for a loudspeaker, then makes the clips that are missing, in the background
bool IsOpen();
void Close();  // before the program ends: waits for the clips that are being made
void Pause(bool pause);
void Follow();  // now and then: finds a loudspeaker that was plugged in since
// For tools, in place of Open: all that a player would hear from now on, at the pace of the game's
// frames. What was heard before the latest frame is on `tape`, left and right by turns.
void RecordOn(std::vector<float>& tape);

const Sound* Find(const std::string& name);
std::vector<const Sound*> All();

// One of its takes, a little off pitch as the sound wants it. kNoVoice when nobody hears it.
VoiceId Start(const Sound& sound, Mixer::How how);
void Change(VoiceId voice, float volume, float pan);
void Stop(VoiceId voice);
void SetCrowd(float decibels, bool atOnce = false);  // how loud it is; else within seconds
void Prepare(const Sound& sound);  // will be heard soon: made before what nobody waits for

}  // namespace Audio

// Keeps the names of all sounds that begin while it lives. Without a loudspeaker none is dropped.
class SoundRecorder {
 public:
  SoundRecorder();
  ~SoundRecorder();
  SoundRecorder(const SoundRecorder&) = delete;
  std::vector<std::string> names;
  int Count(const std::string& name) const;
};
