#pragma once
#include <fmt/format.h>

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "engine/audio/Audio.h"
#include "engine/object/World.h"
#include "engine/platform/Files.h"

// What a player hears while it lives, in an .ogg file. Beside it lies a .txt that tells which sound
// began when.
class Record {
 public:
  explicit Record(std::string file) : file_(std::move(file)) {
    Audio::RecordOn(tape_);
    latest_ = this;
    [[maybe_unused]] static const bool notes =
        World::AtPhase(Phase::Input, [] { latest_->Note(); });
  }
  ~Record() { Audio::Close(); }  // nobody makes sounds while the program ends
  Record(const Record&) = delete;

  bool Save() {  // ends it
    Audio::Close();
    std::vector<std::vector<float>> channels(2);
    for (size_t i = 0; i < tape_.size(); i++) channels[i % 2].push_back(tape_[i]);
    return WriteFile(file_, Encode(channels)) &&
           WriteFile(std::filesystem::path(file_).replace_extension("txt"), list_);
  }

 private:
  static inline Record* latest_ = nullptr;
  std::string file_, list_;
  std::vector<float> tape_;
  SoundRecorder began_;

  void Note() {
    const double now = double(tape_.size()) / 2 / Samples::kRate;
    for (const std::string& name : std::exchange(began_.names, {}))
      list_ += fmt::format("{:7.2f} {}\n", now, name);
  }
};
