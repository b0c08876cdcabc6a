// Samples that are ready to be heard, and the files in which they wait (Ogg Vorbis: a tenth of
// their size).
#pragma once
#include <cstdint>
#include <filesystem>
#include <optional>
#include <vector>

struct Samples {
  static constexpr int kRate = 44100;  // samples a second, of every clip

  int channels = 1;
  std::vector<int16_t> samples;  // channels side by side
  size_t Frames() const { return samples.size() / channels; }
};

// `channels` as the baker leaves them, all of one length.
Samples MakeSamples(const std::vector<std::vector<float>>& channels);

bool WriteSamples(const std::filesystem::path& path,
                  const std::vector<std::vector<float>>& channels);
std::optional<Samples> ReadSamples(const std::filesystem::path& path);
