// A sound as the game knows it: a name, and how it may be played. What it sounds like stands in
// content/sound; the clips are made from that (SoundBank).
#pragma once
#include <cstdint>
#include <memory>
#include <optional>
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
  bool crowd = false;           // one of many in a battle: shots, hits, groans
  // dB: all of lower rank are softer by the difference while it is heard. Without one it neither
  // gives way nor is given way to.
  std::optional<float> rank;
  float room = 0;  // gain of its echo between the houses
  int takes = 1;   // one is drawn at random, never the same twice running
  // Semitones: the second of a quick row is as much higher, the third ...
  std::vector<float> climb;
  float vary = 0;  // percent by which the pitch may be off at each playing
  int most = 1;    // heard at once; one more is dropped, never queued
  float gap = 0;   // least ms between two starts

  static std::unique_ptr<Sound> Read(const std::string& path);  // for Load<Sound>("Sound/大厅")
};
