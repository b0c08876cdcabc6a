// A sound as the game knows it: a name, and how it may be played. What it sounds like stands in
// content/sound; the clips are made from that (SoundBank).
#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// Names a playing for as long as it lasts, and nothing afterwards.
using VoiceId = uint32_t;
constexpr VoiceId kNoVoice = 0;

struct Sound {
  std::string name, kind;
  int number = 0;      // from the recipe; its clips on disk are called by it
  float length = 0;    // seconds, as written; the clip itself may fall silent a little sooner
  bool loops = false;  // made to be repeated without a seam
  bool music = false;
  std::vector<float> openings;  // of music: seconds where it may begin; it takes them in turn
  bool backdrop = false;        // music and weather: steps back under fire
  bool crowd = false;           // one of many in a battle: shots, hits, groans
  bool noise = false;           // of the crowd, what leaves the shots room: hits, groans
  float hush = 0;               // dB by which the crowd steps back while it is heard,
  float duck = 0;               // and the backdrop
  float tires = 0;              // dB by which it is softer if one of its kind was heard just before
  float apart = 0;              // dB by which a follower's is louder where few enemies are around
  float room = 0;               // gain of its echo between the houses
  int takes = 1;                // one is drawn at random, never the same twice running
  // Semitones: the second of a quick row is as much higher, the third ...
  std::vector<float> climb;
  float vary = 0;  // percent by which the pitch may be off at each playing
  int most = 1;    // heard at once; one more is dropped, never queued
  float gap = 0;   // least ms between two starts

  static std::unique_ptr<Sound> Read(const std::string& path);  // for Load<Sound>("Sound/大厅")
};
