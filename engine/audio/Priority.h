// Which sound gives way to which ("ducking"), and how often it may play. While one is heard, all of
// lower rank are softer by the difference, in dB. The table to tune it is content/sound/kinds.xml.
#pragma once
#include <cstdint>
#include <map>

#include "engine/audio/Sound.h"

class Priority {
 public:
  // Whether one more may begin while `heard` of the same play. What is softer is not in its way.
  bool Admits(const Sound& sound, float volume, int heard) const;
  void Began(const Sound& sound, float volume);

  // Once a block, with the highest rank that is heard; 0 if none is.
  void Pass(float highest);
  float GainOf(const Sound& sound, float raised) const;  // raised: dB above the rank of its kind

 private:
  struct Start {
    uint64_t block;
    float volume;
  };
  std::map<const Sound*, Start> latest_;
  uint64_t now_ = 0;   // blocks
  float highest_ = 0;  // follows what is heard
};
