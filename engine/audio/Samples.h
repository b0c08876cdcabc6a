// Samples that are ready to be heard, and the files in which they wait: effects as they are, music
// packed (Ogg Vorbis: a tenth of their size).
#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

struct Samples {
  static constexpr int kRate = 44100;  // samples a second, of every clip

  int channels = 1;
  std::span<const int16_t> samples;  // channels side by side
  std::shared_ptr<const void> room;  // what holds them
  size_t Frames() const { return samples.size() / channels; }

  Samples() = default;
  Samples(int channels, std::vector<int16_t> values);
};

// `channels` as the baker leaves them, all of one length.
Samples MakeSamples(const std::vector<std::vector<float>>& channels);

bool WriteSamples(const std::filesystem::path& path, const Samples& clip);
// They stay in the file: the system brings in what is heard.
std::optional<Samples> ReadSamples(const std::filesystem::path& path);

std::string Encode(const std::vector<std::vector<float>>& channels);

// Decodes a file while it is heard; in a loop without a seam.
class Stream {
 public:
  struct Frame {  // in the measure of Samples
    float left, right;
  };

  // The content of a file, which has to stay; from so many seconds on.
  Stream(const std::string& file, bool loop, double from = 0);
  ~Stream();
  Frame Next();
  bool IsOver() const;  // or cannot be read

 private:
  struct Decoder;
  std::unique_ptr<Decoder> decoder_;
};
