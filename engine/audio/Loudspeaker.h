// The device that plays what a mixer renders. Without one the game runs on in silence. To look for
// one, to open and to close it takes as long as the sound server wants, which may be for ever.
#pragma once
#include <cstdint>
#include <memory>

class Mixer;

class Loudspeaker {
 public:
  const std::shared_ptr<Mixer> mixer;
  explicit Loudspeaker(std::shared_ptr<Mixer> mixer);
  ~Loudspeaker();
  Loudspeaker(const Loudspeaker&) = delete;
  static bool IsAnyThere();  // to ask is silent, where a vain try fills the console with errors
  bool IsOpen() const;       // no longer once it was unplugged; the mixer goes on, unheard
  void Pause(bool pause);    // everything stands still and goes on from there

 private:
  uint32_t device_ = 0;
};
