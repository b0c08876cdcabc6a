// The device that plays what a mixer renders. Without one the game runs on in silence.
#pragma once
#include <cstdint>

class Mixer;

class Loudspeaker {
 public:
  explicit Loudspeaker(Mixer& mixer);  // the mixer must outlive it
  ~Loudspeaker();
  Loudspeaker(const Loudspeaker&) = delete;
  static bool IsAnyThere();  // to ask is silent, where a vain try fills the console with errors
  bool WasFound() const { return device_ != 0; }
  bool IsOpen() const;     // no longer once it was unplugged; the mixer goes on, unheard
  void Pause(bool pause);  // everything stands still and goes on from there

 private:
  uint32_t device_ = 0;
};
