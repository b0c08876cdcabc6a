/*
 * Reads the recipes into a table of sounds and has worker threads make their takes. The
 * constructor fills entries_, whose set of sounds stays as it is afterwards, so lookups by name
 * need no lock. Get and PrepareAll queue wishes and wake the workers; Work picks one, Begin
 * decides whether anything is left to do, and Make reads the cached file or bakes a new one.
 * mutex_ guards the queues, the counters and the lists of takes in each entry, but is let go
 * during Make. A take's content passes to its listeners by its ready flag.
 */
#include "engine/audio/SoundBank.h"

#include <malloc.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <set>
#include <utility>

#include "engine/audio/bake/Baker.h"
#include "engine/audio/bake/Signal.h"
#include "engine/audio/bake/Text.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/ParseNumber.h"

namespace fs = std::filesystem;

namespace {

constexpr char kBaker[] = "11";  // raise it when the baker itself sounds different
constexpr int kNiceness = 10;    // drawing and playing go before what nobody waits for

std::vector<std::string> RecipeFiles(const fs::path& folder) {
  std::vector<std::string> files;
  std::error_code error;
  for (const auto& entry : fs::recursive_directory_iterator(folder, error))
    if (entry.path().extension() == ".xml") files.push_back(entry.path());
  // The system lists files in no fixed order, yet FolderFor depends on it: unsorted, the same
  // recipes could lead to another folder.
  std::sort(files.begin(), files.end());
  if (files.empty()) Warn(folder.string(), "no recipes for sounds");
  return files;
}

std::string FolderFor(const std::vector<std::string>& recipes) {
  // Each print is the seed of the next, so a change to kBaker or to one recipe leads to a new
  // folder, and clips of the old state are not picked up.
  uint64_t print = Fingerprint(kBaker, sizeof kBaker);
  for (const std::string& file : recipes) {
    const std::string content = ReadFile(file).value_or("");
    print = Fingerprint(content.data(), content.size(), print);
  }
  return fmt::format("{:016x}", print);
}

// Folders of other states are known only by the length of their names, 16 characters. Nothing else
// with a name that long may lie in the cache folder.
void RemoveOutdated(const fs::path& current) {
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(current.parent_path(), error))
    if (entry.path() != current &&
        entry.path().filename().string().size() == current.filename().string().size())
      fs::remove_all(entry.path(), error);
}

// A misspelt word would have no effect, and nobody would hear why.
void Check(const bake::Recipe& kind) {
  // A new word that Describe takes from a kind has to be listed here as well, or it draws a
  // complaint.
  static const std::set<std::string> others{"name", "like"},
      numbers{"loud", "peak", "rank", "most", "gap", "room", "vary", "takes"};
  for (const auto& [word, value] : kind.words) {
    if (others.contains(word)) continue;
    if (word == "crowd") {
      if (value != "yes" && value != "no")
        bake::Complain(kind, "crowd is neither yes nor no: " + value);
    } else if (!numbers.contains(word))
      bake::Complain(kind, "what is " + word + "?");
    else if (!ParseNumber<double>(value))
      bake::Complain(kind, word + " is not a number: " + value);
  }
}

Sound Describe(const bake::Book& book, const bake::Recipe& recipe, const bake::Recipe& kind) {
  Sound sound;
  sound.name = recipe.Name();
  sound.kind = kind.Name();
  sound.number = int(recipe.Number("id", 0));
  sound.length = float(bake::LengthOf(book, recipe));
  sound.loops = bake::Loops(recipe);
  sound.music = bake::IsMusic(recipe);
  if (sound.music) sound.openings = bake::OpeningsOf(recipe);
  sound.crowd = kind.Is("crowd");
  if (kind.Has("rank")) sound.rank = float(kind.Number("rank", 0));
  if (kind.Has("room")) sound.room = float(bake::Gain(kind.Number("room", 0)));
  // The recipe's own number goes before that of its kind. At least 1, so that take 0 always
  // exists.
  sound.takes = std::max(1, int(recipe.Number("takes", kind.Number("takes", 1))));
  // A step that is no number counts as 0 rather than being left out, which keeps the later ones in
  // their places.
  for (const std::string& step : bake::Split(recipe.Word("climb"), ' '))
    sound.climb.push_back(ParseNumber<float>(step).value_or(0));
  sound.vary = float(kind.Number("vary", 0));
  sound.most = int(kind.Number("most", 1));
  sound.gap = float(kind.Number("gap", 0));
  return sound;
}

// Music is opened once on trial, to find out whether it can be decoded. If not, its bytes stay in
// take.piece until Make overwrites them.
bool Read(const Sound& sound, const fs::path& path, Take& take) {
  if (sound.music) {
    take.piece = ReadFile(path).value_or("");
    return !Stream(take.piece, false).IsOver();
  }
  auto clip = ReadSamples(path);
  if (clip) take.clip = std::move(*clip);
  return clip.has_value();
}

}  // namespace

struct SoundBank::Entry {
  Sound sound;
  // Both point into book_, which must not change while entries exist.
  const bake::Recipe* recipe;
  const bake::Recipe* kind;
  // by take
  std::vector<std::shared_ptr<Take>> kept;   // effects
  std::vector<std::weak_ptr<Take>> present;  // whatever somebody still holds

  // Call it with mutex_ held. For music the returned pointer is the only owner: drop it and the
  // take is gone.
  std::shared_ptr<Take> Add(int number) {
    auto take = std::make_shared<Take>();
    present[number] = take;
    if (!sound.music) kept[number] = take;
    return take;
  }
};

SoundBank::SoundBank(const fs::path& recipes, const fs::path& cache) {
  const auto files = RecipeFiles(recipes);
  book_ = bake::ReadRecipes(files);
  folder_ = cache / FolderFor(files);
  for (const bake::Recipe& recipe : book_) {
    if (recipe.element == "kind") Check(recipe);
    if (!recipe.Has("id")) continue;  // an instrument, or what others are like
    const bake::Recipe* kind = bake::Find(book_, "kind", recipe.Word("kind"));
    if (!kind) {
      bake::Complain(recipe, "no such kind");
      continue;
    }
    auto entry =
        std::make_unique<Entry>(Entry{Describe(book_, recipe, *kind), &recipe, kind, {}, {}});
    entry->kept.resize(entry->sound.takes);
    entry->present.resize(entry->sound.takes);
    // Each entry has its own allocation, as the Sound pointers that Find and All hand out, and
    // those in wishes, must stay valid.
    entries_[recipe.Name()] = std::move(entry);
  }
}

SoundBank::~SoundBank() { Stop(); }

void SoundBank::Stop() {
  // All are asked before clear joins the first, so they wind up side by side. Don't hold mutex_
  // here: the workers need it to leave.
  for (std::jthread& worker : workers_) worker.request_stop();
  workers_.clear();
}

const Sound* SoundBank::Find(const std::string& name) const {
  const auto it = entries_.find(name);
  return it == entries_.end() ? nullptr : &it->second->sound;
}

std::vector<const Sound*> SoundBank::All() const {
  std::vector<const Sound*> all;
  for (const auto& [name, entry] : entries_) all.push_back(&entry->sound);
  return all;
}

std::shared_ptr<const Take> SoundBank::Get(const Sound& sound, int number) {
  // The sound must be one of this bank's, and number from 0 to takes - 1.
  Entry& entry = *entries_.at(sound.name);
  std::lock_guard lock(mutex_);
  // A take that is present has its wish queued, in work or done already, so it needs no second
  // one.
  if (auto present = entry.present[number].lock()) return present;
  urgent_.push_back({&entry, number});
  StartWorkers();
  changed_.notify_all();
  return entry.Add(number);
}

void SoundBank::PrepareAll() {
  RemoveOutdated(folder_);
  std::lock_guard lock(mutex_);
  for (const auto& [name, entry] : entries_)
    for (int take = 0; take < entry->sound.takes; ++take) {
      const bool first = entry->recipe->Is("first");
      const bool music = entry->sound.music;
      // What is marked as first goes to the urgent workers: effects to the front of their queue,
      // music to the back, so no shot stands behind a tune.
      auto& wishes = first ? urgent_ : music ? music_ : effects_;
      wishes.insert(first && !music ? wishes.begin() : wishes.end(), {entry.get(), take});
    }
  StartWorkers();
  changed_.notify_all();
}

void SoundBank::WaitUntilPrepared() {
  std::unique_lock lock(mutex_);
  changed_.wait(lock, [&] { return IsDone(); });
}

fs::path SoundBank::PathOf(const Entry& entry, int take) const {
  return folder_ /
         fmt::format("{}_{}.{}", entry.sound.name, take + 1, entry.sound.music ? "ogg" : "samples");
}

// Whoever makes what nobody waits for yet lets drawing and playing go first, for good: the system
// allows no way back. So what is wanted now has workers of its own: on two cores that also draw,
// the first battle was without music for 20 seconds. Two at least, as shots don't wait for a tune.
void SoundBank::StartWorkers() {
  // Called with mutex_ held, so that two callers can't both start workers. After Stop the list is
  // empty, and the next wish starts them anew.
  if (!workers_.empty()) return;
  std::error_code error;
  fs::create_directories(folder_, error);
  if (error) Warn(folder_.string(), "sounds can't be kept: {}", error.message());
  // 8 hardware threads give four urgent workers and four others; with 2, or 0 for unknown, it is
  // two and one.
  const unsigned half = std::thread::hardware_concurrency() / 2;
  for (unsigned i = 0; i < std::max(2u, half); ++i)
    workers_.emplace_back([this](std::stop_token stop) { Work(stop, true); });
  for (unsigned i = 0; i < std::max(1u, half); ++i)
    workers_.emplace_back([this](std::stop_token stop) { Work(stop, false); });
}

bool SoundBank::IsDone() const {
  // Empty queues are not enough: the last takes may still be baking, and working_ counts those.
  return urgent_.empty() && effects_.empty() && music_.empty() && working_ == 0;
}

// One piece of music after the other, as each takes 60 MB while it is played, and after the
// effects, as the first battle asks for its own by then.
std::deque<SoundBank::Wish>* SoundBank::NextWishes(bool urgent) {
  if (urgent) return urgent_.empty() ? nullptr : &urgent_;
  if (!effects_.empty()) return &effects_;
  // pieces_ also counts music that an urgent worker makes. It holds back this queue, but not the
  // urgent one.
  return music_.empty() || pieces_ > 0 ? nullptr : &music_;
}

void SoundBank::Work(std::stop_token stop, bool urgent) {
  if (!urgent) setpriority(PRIO_PROCESS, id_t(gettid()), kNiceness);  // of this thread alone
  std::unique_lock lock(mutex_);
  const auto isAny = [&] { return NextWishes(urgent) != nullptr; };
  // The wait also returns true on a stop while wishes are left, hence the second test.
  while (changed_.wait(lock, stop, isAny) && !stop.stop_requested()) {
    auto& wishes = *NextWishes(urgent);
    const Wish wish = wishes.front();
    wishes.pop_front();
    if (const auto take = Begin(wish)) {
      const bool music = wish.entry->sound.music;
      // Counted before the lock is released, or IsDone could be true while this take is still to
      // be made.
      ++working_, pieces_ += music;
      lock.unlock();
      // Without the lock, as baking is long and Make takes the lock itself at its end.
      Make(*wish.entry, wish.take, *take, stop);
      lock.lock();
      --working_, pieces_ -= music;
      if (IsDone()) malloc_trim(0);  // baking takes much
    }
    // Even after a wish with nothing to do, as it may have been the last one that
    // WaitUntilPrepared waits for. It also wakes workers that pieces_ held back.
    changed_.notify_all();
  }
}

// None when there is nothing to do: it is done or being done, or it is music that nobody plays and
// that lies in the cache.
std::shared_ptr<Take> SoundBank::Begin(Wish wish) {
  auto take = wish.entry->present[wish.take].lock();
  std::error_code none;
  if (!take && wish.entry->sound.music && fs::exists(PathOf(*wish.entry, wish.take), none))
    return {};
  if (!take) take = wish.entry->Add(wish.take);
  // Get and PrepareAll may both have queued this take; whoever comes second finds it begun and
  // leaves it.
  if (std::exchange(take->begun, true)) return {};
  return take;
}

void SoundBank::Make(Entry& entry, int number, Take& take, std::stop_token stop) {
  const fs::path path = PathOf(entry, number);
  if (Read(entry.sound, path, take)) {
    // Set after the content is written, here and below, since listeners read without the lock once
    // they see it.
    take.ready = true;
    return;
  }
  const auto channels = bake::Bake(book_, *entry.recipe, *entry.kind, number, stop);
  // A bake that was broken off may be incomplete, so it is neither marked ready nor written to the
  // cache.
  if (stop.stop_requested()) return;
  if (entry.sound.music) {
    take.piece = channels.empty() ? "" : Encode(channels);
    take.ready = true;
    // An empty result is ready too, but stays out of the cache.
    if (!take.piece.empty()) WriteFile(path, take.piece);
    return;
  }
  take.clip = MakeSamples(channels);
  take.ready = true;  // heard before it is written
  if (take.clip.samples.empty() || !WriteSamples(path, take.clip)) return;
  // This swaps the samples in memory for the mapped file. It needs a new Take, as somebody may be
  // reading the old one, which lives until its last holder lets go. If writing or reading fails,
  // the baked one stays in use.
  const auto kept = std::make_shared<Take>();  // whoever asks from now on gets the file
  if (!Read(entry.sound, path, *kept)) return;
  // Both are set before others can see it: begun makes Begin pass over it when a wish for it is
  // still queued.
  kept->ready = kept->begun = true;
  const std::lock_guard lock(mutex_);
  entry.present[number] = entry.kept[number] = kept;
}
