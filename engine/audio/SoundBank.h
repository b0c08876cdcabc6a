// All sounds of the game and their clips. Clips are baked from the recipes in the background and
// kept in a cache folder, so nothing ever waits for one: a take is handed out at once and can be
// heard as soon as it is ready, mostly a few ms later.
#pragma once
#include <atomic>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "engine/audio/Samples.h"
#include "engine/audio/Sound.h"
#include "engine/audio/bake/Recipe.h"

struct Take {
  Samples clip;
  std::string piece;                // of music: its file, which a Stream decodes
  std::atomic<bool> ready = false;  // the clip is read only after this became true
  bool begun = false;               // somebody is at work on it; the bank's own note
};

class SoundBank {
 public:
  SoundBank(const std::filesystem::path& recipes, const std::filesystem::path& cache);
  ~SoundBank();

  const Sound* Find(const std::string& name) const;  // none when there is no such sound
  std::vector<const Sound*> All() const;

  // Effects stay in memory from then on; music only as long as somebody holds its take.
  std::shared_ptr<const Take> Get(const Sound& sound, int take);

  // Makes whatever is missing and brings all effects into memory. What Get asks for comes first.
  void PrepareAll();
  void WaitUntilPrepared();
  void Stop();  // back when nobody is at work any more

 private:
  struct Entry;
  struct Wish {
    Entry* entry;
    int take;
  };

  bake::Book book_;
  std::map<std::string, std::unique_ptr<Entry>> entries_;
  std::filesystem::path folder_;  // of this very state of the recipes

  std::mutex mutex_;
  std::condition_variable_any changed_;
  std::deque<Wish> urgent_, effects_, music_;  // nobody waits for the last two yet
  int working_ = 0, pieces_ = 0;  // takes that are being made, and those of music among them
  std::vector<std::jthread> workers_;

  std::filesystem::path PathOf(const Entry& entry, int take) const;
  void StartWorkers();
  void Work(std::stop_token stop, bool urgent);
  std::deque<Wish>* NextWishes(bool urgent);
  bool IsDone() const;
  std::shared_ptr<Take> Begin(Wish wish);
  void Make(Entry& entry, int number, Take& take, std::stop_token stop);
};
