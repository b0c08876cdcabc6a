// What is saved together is first appended to one file, the journal. From that moment it counts:
// the system keeps it, however the program ends, and whoever finds a journal copies it into the
// files. This takes no time. Then everything is brought to the disk, in the game's window by a
// thread: the journal as it is, so that a power failure finds all of a save or nothing, after that
// each file, and then its copy.
#include "engine/platform/SaveFiles.h"

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <climits>
#include <condition_variable>
#include <cstring>
#include <map>
#include <mutex>
#include <sstream>
#include <thread>
#include <utility>
#include <vector>

#include "engine/platform/Files.h"
#include "engine/platform/Log.h"

namespace {
namespace fs = std::filesystem;
using Texts = std::map<std::string, std::string>;  // by the name of the file

constexpr const char* kCopies = "last-good";

int depth = 0;  // of SavesTogether
bool hasNews = false, isRefused = false, isTold = false;
using Clock = std::chrono::steady_clock;
Clock::time_point triedAt;

// ------------------------------------------------------------------------------- the journal
fs::path JournalPath() { return PrivateFolder() / "saving"; }

struct Head {  // of a save; its names and texts follow, each behind its length
  uint64_t print, size;
};

std::string Packed(const Texts& texts) {
  std::string all(sizeof(Head), '\0');
  const auto add = [&](const std::string& part) {
    const uint64_t size = part.size();
    all.append(reinterpret_cast<const char*>(&size), sizeof size).append(part);
  };
  for (const auto& [name, text] : texts) add(name), add(text);
  const Head head{Fingerprint(&all[sizeof(Head)], all.size() - sizeof(Head)),
                  all.size() - sizeof(Head)};
  std::memcpy(all.data(), &head, sizeof head);
  return all;
}

// The last save may have been cut off: then it never was, and is what remains of the journal.
Texts TakeFrom(std::string_view& journal) {
  Texts texts;
  for (Head head; journal.size() >= sizeof head;) {
    std::memcpy(&head, journal.data(), sizeof head);
    std::string_view save = journal.substr(sizeof head);
    if (head.size > save.size() || Fingerprint(save.data(), head.size) != head.print) break;
    journal = save.substr(head.size);
    save = save.substr(0, head.size);
    const auto next = [&] {
      uint64_t size;
      std::memcpy(&size, save.data(), sizeof size);
      const std::string part(save.substr(sizeof size, size));
      save.remove_prefix(sizeof size + size);
      return part;
    };
    while (!save.empty()) {
      const std::string name = next();
      texts[name] = next();
    }
  }
  return texts;
}

// What lies behind the end has been cut off, by a full disk or a sudden end of the machine.
bool Append(const std::string& save, size_t& end) {
  const int file = open(JournalPath().c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
  const bool kept = file >= 0 && ftruncate(file, off_t(end)) == 0 &&
                    pwrite(file, save.data(), save.size(), off_t(end)) == ssize_t(save.size());
  if (!kept) Error("Saves", "cannot write {}: {}", JournalPath().string(), std::strerror(errno));
  if (kept) end += save.size();
  if (file >= 0) close(file);
  return kept;
}

void Sync(const fs::path& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return;
  fsync(file);
  close(file);
}

bool WriteFiles(const fs::path& folder, const Texts& texts) {
  bool written = true;
  for (const auto& [name, text] : texts)
    written = WriteFile(folder / fs::path(name).filename(), text) && written;
  return written;
}

// Earlier versions wrote each text beside its file, and then a list of their names.
void MoveListedIntoPlace(const std::string& list) {
  std::error_code error;
  std::istringstream names(list);
  for (std::string name; std::getline(names, name) && name.size() < NAME_MAX;) {
    const fs::path path = PrivateFolder() / fs::path(name).filename();
    const fs::path beside = path.native() + ".next";
    if (fs::exists(beside, error)) fs::rename(beside, path, error);
  }
}

// ------------------------------------------------------------------------------- to the disk
// What counts already and is not in its file yet.
class Backlog {
 public:
  bool Add(const Texts& texts) {
    const std::lock_guard lock(mutex_);
    EnterFolder();
    if (!Append(Packed(texts), journalEnd_)) return false;
    for (const auto& [name, text] : texts) texts_[name] = text;
    return true;
  }
  std::optional<std::string> Find(const std::string& name) {
    const std::lock_guard lock(mutex_);
    EnterFolder();
    const auto found = texts_.find(name);
    return found == texts_.end() ? std::nullopt : std::optional(found->second);
  }
  void Add(std::function<void()> work) {
    const std::lock_guard lock(mutex_);
    works_.push_back(std::move(work));
  }
  bool IsEmpty() {
    const std::lock_guard lock(mutex_);
    return texts_.empty() && works_.empty() && !isAtWork_ && !isCalled_;
  }

  // What cannot be written stays here for the next time.
  void Work() {
    const std::lock_guard alone(disk_);
    std::unique_lock lock(mutex_);
    isAtWork_ = true;
    const Texts texts = texts_;
    const auto works = std::exchange(works_, {});
    const fs::path folder = folder_;
    lock.unlock();
    const bool written = texts.empty() || Write(folder, texts);
    for (const auto& work : works) work();
    lock.lock();
    isAtWork_ = false;
    hasFailed_ = !written;
    if (written && !texts.empty() && folder == folder_) Forget(texts);
    done_.notify_all();
  }

  void WorkBeside() {
    const std::lock_guard lock(mutex_);
    isCalled_ = true;
    called_.notify_one();
    if (!thread_.joinable()) thread_ = std::thread([this] { WorkForEver(); });
  }
  bool HasFailed() const { return hasFailed_; }
  bool Wait(std::chrono::milliseconds atMost) {  // not for a disk that takes nothing
    std::unique_lock lock(mutex_);
    return done_.wait_for(lock, atMost, [&] { return !isAtWork_ && !isCalled_; }) && texts_.empty();
  }

 private:
  // What an earlier run has kept and not written counts from the start, even if the disk is full.
  void EnterFolder() {
    if (std::exchange(folder_, PrivateFolder()) != PrivateFolder()) texts_.clear();
    if (!texts_.empty()) return;
    const std::string journal = ReadFile(JournalPath()).value_or("");
    std::string_view rest = journal;
    texts_ = TakeFrom(rest);
    journalEnd_ = journal.size() - rest.size();
    if (journal.empty()) return;
    if (texts_.empty()) MoveListedIntoPlace(journal);
    hasFailed_ = !Write(folder_, texts_);
    if (!hasFailed_) Forget(Texts(texts_));
  }
  static bool Write(const fs::path& folder, const Texts& texts) {
    Sync(folder / "saving");
    if (!WriteFiles(folder, texts)) return false;
    Sync(folder);
    std::error_code error;
    fs::create_directories(folder / kCopies, error);
    WriteFiles(folder / kCopies, texts);  // one that fails is older until the next save
    return true;
  }
  void Forget(const Texts& written) {
    for (const auto& [name, text] : written)
      if (const auto found = texts_.find(name); found != texts_.end() && found->second == text)
        texts_.erase(found);
    if (!texts_.empty()) return;
    std::error_code error;
    fs::remove(folder_ / "saving", error);
    journalEnd_ = 0;
  }
  void WorkForEver() {
    for (std::unique_lock lock(mutex_);;) {
      called_.wait(lock, [&] { return isCalled_; });
      isCalled_ = false;
      isAtWork_ = true;
      lock.unlock();
      Work();
      lock.lock();
    }
  }

  std::mutex disk_, mutex_;  // who writes; who looks
  std::condition_variable called_, done_;
  Texts texts_;
  size_t journalEnd_ = 0;
  fs::path folder_;
  std::vector<std::function<void()>> works_;
  bool isAtWork_ = false, isCalled_ = false;
  std::atomic<bool> hasFailed_ = false;
  std::thread thread_;
};

Backlog& TheBacklog() {
  static auto* backlog = new Backlog;  // its thread ends with the program
  return *backlog;
}

// ------------------------------------------------------------------------------- a frame
Texts& Unkept() {
  static Texts texts;
  static fs::path folder;
  if (std::exchange(folder, PrivateFolder()) != PrivateFolder()) texts.clear();
  return texts;
}

bool Keep(const Texts& texts) {
  if (!texts.empty() && !TheBacklog().Add(texts)) return false;
  savesWait ? TheBacklog().Work() : TheBacklog().WorkBeside();
  return true;
}

// With what was refused before.
void KeepNews() {
  triedAt = Clock::now();
  isRefused = !Keep(Unkept());
  if (!isRefused)
    for (const auto& [name, text] : std::exchange(Unkept(), {}))
      Debug("Saves", "保存文件成功:{}", (PrivateFolder() / name).string());
}

bool IsFailing() { return isRefused || TheBacklog().HasFailed(); }
bool IsTimeToTryAgain() { return IsFailing() && Clock::now() - triedAt > std::chrono::seconds(5); }
}  // namespace

void SaveFile(const std::string& name, std::string content) {
  const SavesTogether atLeastThisOne;
  Unkept()[name] = std::move(content);
  hasNews = true;
}

std::optional<std::string> ReadSaved(const std::string& name) {
  if (const auto found = Unkept().find(name); found != Unkept().end()) return found->second;
  if (auto found = TheBacklog().Find(name)) return found;
  return ReadFile(PrivateFolder() / name);
}

fs::path CopyOfSaved(const std::string& name) { return PrivateFolder() / kCopies / name; }

void OnSavingThread(std::function<void()> work) {
  if (savesWait && TheBacklog().IsEmpty()) return work();
  TheBacklog().Add(std::move(work));  // behind what waits already
  savesWait ? TheBacklog().Work() : TheBacklog().WorkBeside();
}

bool WaitUntilSaved(std::chrono::milliseconds atMost) {
  if (IsFailing()) KeepNews();
  return TheBacklog().Wait(atMost) && !isRefused;
}

SavesTogether::SavesTogether() { depth++; }

void SavesTogether::EndAll() {
  depth = 0;
  const SavesTogether untilNow;
}

SavesTogether::~SavesTogether() {
  if (--depth > 0) return;
  if (std::exchange(hasNews, false) || IsTimeToTryAgain()) KeepNews();
  if (!IsFailing())
    isTold = false;
  else if (whenSavesFail && !std::exchange(isTold, true))
    whenSavesFail();
}
