// Somebody plays on a machine whose disk is slow or full and which ends at any moment. Each seed is
// another evening; an error names the seed that repeats it.
//   SEEDS=1000 build/tests --gtest_filter='*RandomDisks.*'
#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <array>
#include <new>
#include <thread>

#include "engine/platform/SaveFiles.h"
#include "tests/support/RandomPlayer.h"
#include "tests/support/TestMachine.h"

namespace {
namespace fs = std::filesystem;

constexpr int kStarts = 15, kMostFrames = 40;
constexpr const char* kFiles[] = {"gold", "tools", "heroes", "chests"};
using Profile = std::array<int, std::size(kFiles)>;  // the frame that changed each file last

// What the players' processes leave to whoever looks after them.
struct Diary {
  Profile after[kStarts * (kMostFrames + 10)]{};  // each frame that may still be found
  int frames = 0, kept = 0;                       // of them; what was kept must never be lost
  int saved = 0;                                  // in all
  Profile found{};
  bool isMixed = false;
  bool isSilent = false;  // nothing can be saved, and nobody says so
  // While the disk does nothing, a power failure may cut off what the journal has got since then.
  bool isStuck = false;
  int keptBefore = 0;
  uintmax_t journalBefore = 0;
};

std::string TextOf(int frame) {  // of very different lengths
  return std::to_string(frame) + std::string(static_cast<size_t>(frame * 7919 % 6000), '.');
}

class RandomDisks : public TestMachine, public testing::WithParamInterface<int> {
 protected:
  RandomDisks() : diary_(*new (Shared()) Diary) { Chance::Seed(GetParam()); }
  ~RandomDisks() override { munmap(&diary_, sizeof diary_); }

  static void* Shared() {
    return mmap(nullptr, sizeof(Diary), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  }

  static fs::path InTheWay(const char* file) {
    return PrivateFolder() / (file + std::string(".new"));
  }
  // There is still room in the journal, but none for new files.
  static void FillDisk(bool isFull) {
    std::error_code isBeingWritten;
    for (const char* file : kFiles) {
      fs::remove_all(InTheWay(file), isBeingWritten);
      if (isFull) fs::create_directory(InTheWay(file), isBeingWritten);
    }
  }
  // There is room for the first part of a save.
  void CutOff(bool isFull) {
    isCutOff_ = isFull;
    const rlimit room{isFull ? Chance::Int(1, 20'000) : RLIM_INFINITY, RLIM_INFINITY};
    setrlimit(RLIMIT_FSIZE, &room);
  }

  void StopDisk() {
    diary_.isStuck = true;
    diary_.keptBefore = diary_.kept;
    diary_.journalBefore = JournalSize();
    flock(open(PrivateFolder().c_str(), O_RDONLY | O_DIRECTORY), LOCK_EX);
  }
  static fs::path Journal() { return PrivateFolder() / "saving"; }
  static uintmax_t JournalSize() { return fs::exists(Journal()) ? fs::file_size(Journal()) : 0; }
  void FailPower() {
    if (!std::exchange(diary_.isStuck, false) || JournalSize() == 0) return;
    const int lost = Chance::Int(
        0, int(std::max(JournalSize(), diary_.journalBefore) - diary_.journalBefore) + 1);
    fs::resize_file(Journal(), JournalSize() - uintmax_t(lost));
    if (lost > 0) diary_.kept = diary_.keptBefore;
  }

  void Find() {
    for (size_t i = 0; i < std::size(kFiles); i++) {
      const std::string text = ReadSaved(kFiles[i]).value_or(TextOf(0));
      diary_.found[i] = std::atoi(text.c_str());
      if (text != TextOf(diary_.found[i])) diary_.isMixed = true;
    }
    int frame = diary_.frames;
    while (frame >= diary_.kept && diary_.after[frame] != diary_.found) frame--;
    if (frame < diary_.kept) diary_.isMixed = true;
    diary_.frames = diary_.kept = frame;
  }

  // The window stands some time after the first save.
  void OpenWindow() {
    whenSavesFail = [this] { isTold_ = true; };
  }
  void LookWhetherHeIsTold() {
    if (diary_.isStuck) return;
    savesWait = true;
    OpenWindow();
    while (!PlayFrame()) {
    }
    diary_.isSilent = !WaitUntilSaved(std::chrono::seconds(1)) && !isTold_;
  }

  bool PlayFrame() {  // false: there was nothing to save
    const SavesTogether frame;
    Profile& now = diary_.after[diary_.frames + 1];
    now = diary_.after[diary_.frames];
    diary_.saved++;
    for (size_t i = 0; i < std::size(kFiles); i++)
      if (OneIn(3)) SaveFile(kFiles[i], TextOf(now[i] = diary_.saved));
    diary_.frames++;
    return now != diary_.after[diary_.frames - 1];
  }

  [[noreturn]] void Play(int seed) noexcept {
    alarm(20);
    signal(SIGXFSZ, SIG_IGN);
    Chance::Seed(seed);
    Find();
    if (diary_.isMixed) _exit(1);
    if (OneIn(4)) StopDisk();
    if (OneIn(2)) EndWithin(std::chrono::microseconds(Chance::Int(0, 5000)));
    for (int frames = Chance::Int(0, kMostFrames); frames > 0; frames--) {
      if (OneIn(10)) FillDisk(OneIn(2));
      if (OneIn(10)) CutOff(OneIn(2));
      if (OneIn(10)) OpenWindow();
      savesWait = !diary_.isStuck && OneIn(8);
      if (PlayFrame() && !isCutOff_) diary_.kept = diary_.frames;
      if (OneIn(2)) std::this_thread::sleep_for(std::chrono::microseconds(Chance::Int(0, 500)));
    }
    if (OneIn(3)) {  // he quits
      WaitUntilSaved(std::chrono::milliseconds(10));
      if (!isCutOff_) diary_.kept = diary_.frames;
    }
    LookWhetherHeIsTold();
    raise(SIGKILL);
    _exit(1);
  }
  static void EndWithin(std::chrono::microseconds time) {
    std::thread([time] {
      std::this_thread::sleep_for(time);
      kill(getpid(), SIGKILL);
    }).detach();
  }

  Diary& diary_;
  bool isCutOff_ = false, isTold_ = false;
};

TEST_P(RandomDisks, LoseNothingThatWasKeptAndMixNothing) {
  for (int start = 0; start < kStarts; start++) {
    const int seed = Chance::Int(0, 1'000'000);
    const pid_t player = fork();
    if (player == 0) Play(seed);
    int status = 0;
    waitpid(player, &status, 0);
    ASSERT_FALSE(diary_.isMixed) << "start " << start << " found "
                                 << testing::PrintToString(diary_.found) << " after "
                                 << testing::PrintToString(diary_.after[diary_.kept]);
    ASSERT_EQ(status, SIGKILL);
    ASSERT_FALSE(diary_.isSilent) << "start " << start;
    FailPower();
  }
}

INSTANTIATE_TEST_SUITE_P(, RandomDisks, testing::Range(1, 1 + Setting("SEEDS", 4)),
                         testing::PrintToStringParamName());

}  // namespace
