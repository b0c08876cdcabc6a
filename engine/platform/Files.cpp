/*
 * Decides which folders the program uses and moves whole files in and out of them. The private
 * folder is shared state: UsePrivateFolder sets it, by itself or through the player's or a
 * throw-away folder, and PrivateFolder falls back to the latter. Content and cache folders are
 * settled at their first use and then stay. Both ways of writing fill a file beside the target and
 * rename it over; WriteFile also locks the folder and waits for the disk, WriteCached does
 * neither.
 */
#include "engine/platform/Files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <stdexcept>
#include <thread>
#include <utility>

#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"

namespace {
namespace fs = std::filesystem;

constexpr const char* kMemory = "/dev/shm";

// Owns an open file; a negative number means there is none. Close gives the number up first, so a
// second call, or the destructor, can't close a number that the system has since given to another
// file.
class Descriptor {
 public:
  explicit Descriptor(int number) : number_(number) {}
  ~Descriptor() { Close(); }
  Descriptor(const Descriptor&) = delete;
  operator int() const { return number_; }
  bool Close() {  // some file systems report a failed write only here
    const int number = std::exchange(number_, -1);
    return number < 0 || close(number) == 0;
  }

 private:
  int number_;
};

// `below`: where it is in the home folder unless the variable says otherwise. One like "~/data" is
// none: it would be another folder wherever the game is started.
fs::path UsersFolder(const char* variable, const char* below) {
  if (const char* told = std::getenv(variable); told && *told == '/')
    return fs::path(told) / "box-squad";
  const char* home = std::getenv("HOME");
  // The system's list of users is asked only when HOME is unset or empty.
  if (const passwd* user = home && *home ? nullptr : getpwuid(getuid())) home = user->pw_dir;
  return fs::path(home && *home ? home : "/") / below / "box-squad";
}

fs::path FindContent() {
  if (const char* told = std::getenv("BOX_SQUAD_CONTENT"); told && *told) return told;
  std::error_code error;
  const fs::path program = fs::read_symlink("/proc/self/exe", error).parent_path();
  for (const char* place : {"../share/box-squad/content", "../content"})
    if (fs::path content = program / place; fs::exists(content / "build.json", error))
      return fs::canonical(content, error);
  return SOURCE_FOLDER "/content";
}

bool IsWritable(const fs::path& folder) {
  std::error_code error;
  fs::create_directories(folder, error);
  return !error && access(folder.c_str(), W_OK) == 0;
}

fs::path& Folder() {
  static fs::path folder;
  return folder;
}

struct ThrowAway {
  fs::path folder;

  ~ThrowAway() { Remove(); }
  void Remove() const {
    std::error_code error;
    if (!folder.empty()) fs::remove_all(folder, error);
  }
};

// Nobody else may read what lies there, or hold its locks. Earlier versions let everybody.
std::error_code MakePrivate(const fs::path& folder) {
  // Only these bits are taken away, the owner's stay: 0755 becomes 0700.
  constexpr fs::perms others = fs::perms::group_all | fs::perms::others_all;
  std::error_code error;
  fs::create_directories(folder, error);
  if (!error) fs::permissions(folder, others, fs::perm_options::remove, error);
  return error;
}

bool WriteAll(int file, std::string_view content) {
  while (!content.empty()) {
    // write may take only part: after 4 of 10 bytes, the loop goes on with the last 6. A signal
    // before the first byte just means another try.
    const ssize_t written = write(file, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) return false;
    content.remove_prefix(static_cast<size_t>(written));
  }
  return true;
}

bool Replace(const fs::path& path, std::string_view content) {
  // The lock on the folder keeps two programs from sharing the file beside. It goes when we go,
  // killed or not.
  const fs::path place = path.has_parent_path() ? path.parent_path() : ".";
  Descriptor folder(open(place.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  if (folder < 0 || flock(folder, LOCK_EX) != 0) return false;
  const fs::path beside = path.native() + ".new";
  Descriptor file(open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600));
  // The order matters: were the rename to reach the disk before the content, a power failure could
  // leave the new name on an incomplete file. Any failure stops the chain before the old file is
  // touched.
  return file >= 0 && WriteAll(file, content) && fdatasync(file) == 0 && file.Close() &&
         rename(beside.c_str(), path.c_str()) == 0;
}
}  // namespace

fs::path ContentPath(const fs::path& below) {
  static const fs::path content = FindContent();
  // Joining an empty path would add a slash at the end, and parent_path() in CacheFolder would
  // then give the content folder instead of the project.
  return below.empty() ? content : content / below;
}

const fs::path& PrivateFolder() {
  if (Folder().empty()) UseThrowAwayFolder();
  return Folder();
}

fs::path PlayersFolder() { return UsersFolder("XDG_DATA_HOME", ".local/share"); }

// The lock goes with the program, however that ends: with its last thread, which takes its time on
// a busy machine. Only another game's counts: a disk that knows no locks, or takes no new file, is
// no reason to stop.
static std::optional<Descriptor> lock;
void LeavePlayersFolder() { lock.reset(); }

// Asking also takes: when the lock is free, false means that this program now holds it.
static bool IsUsedByAnother(int file) {
  return file >= 0 && flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

bool UsePlayersFolder(const std::function<bool(pid_t)>& show) {
  constexpr std::chrono::milliseconds kTimeToEnd{3000}, kTimeToClose{500}, kPause{20};
  const fs::path folder = PlayersFolder();
  MakePrivate(folder);
  // flock treats each opening of the file as a separate holder, so a lock kept from an earlier
  // call would look like another game's.
  lock.reset();
  lock.emplace(open((folder / "running").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600));
  pid_t player = 0;
  bool isShown = false;
  // Without a window to show, this makes 150 pauses of 20 ms before it throws. With one, it shows
  // the window, waits 500 ms and tries the lock again; only if that fails and the window can be
  // shown a second time does it return false.
  for (auto waited = 0 * kPause; IsUsedByAnother(*lock); waited += kPause) {
    const bool wasShown = isShown;
    isShown = show && pread(*lock, &player, sizeof player, 0) == sizeof player && show(player);
    if (wasShown && isShown) return false;
    if (waited >= kTimeToEnd) throw CannotPlay("AlreadyRunning");
    std::this_thread::sleep_for(isShown ? kTimeToClose : kPause);  // it may be on its way out
  }
  player = getpid();
  [[maybe_unused]] const ssize_t told = pwrite(*lock, &player, sizeof player, 0);
  UsePrivateFolder(folder);
  return true;
}

fs::path MakeTemporaryFolder(const fs::path& name) {
  std::string folder = name.native() + "-XXXXXX";
  // mkdtemp writes the name it chose over the six X, so afterwards the string holds the real path.
  if (!mkdtemp(folder.data()))
    throw std::runtime_error(fmt::format("{}: {}", folder, std::strerror(errno)));
  return folder;
}

void UseThrowAwayFolder(fs::path below) {
  static ThrowAway last;
  if (below.empty()) below = access(kMemory, W_OK) == 0 ? kMemory : fs::temp_directory_path();
  last.Remove();
  last.folder = MakeTemporaryFolder(below / "box-squad");
  UsePrivateFolder(last.folder);
}

void UsePrivateFolder(fs::path folder) {
  // After a failure the folder is still set, and reads or writes there then fail by themselves.
  if (const std::error_code error = MakePrivate(folder))
    Error("Files", "cannot make {} a private folder: {}", folder.string(), error.message());
  Folder() = std::move(folder);
}

static fs::path wantedCache;
void UseCacheFolder(fs::path folder) { wantedCache = std::move(folder); }

const fs::path& CacheFolder() {
  static const fs::path folder = [] {
    if (!wantedCache.empty()) return wantedCache;
    const fs::path project = ContentPath().parent_path();
    if (fs::exists(project / "CMakeLists.txt") && IsWritable(project / "cache"))
      return project / "cache";
    return UsersFolder("XDG_CACHE_HOME", ".cache");
  }();
  return folder;
}

uint64_t Fingerprint(const void* data, size_t bytes, uint64_t print) {
  // The multiplication wraps at 64 bits. Since the state is passed on, "a" and then "b" in two
  // calls gives the same as "ab" in one.
  for (size_t i = 0; i < bytes; i++)
    print = (print ^ static_cast<const unsigned char*>(data)[i]) * 1099511628211u;
  return print;
}

void WriteCached(const fs::path& path, std::string_view content) {
  std::error_code failed;
  fs::create_directories(path.parent_path(), failed);
  // The thread's number keeps two writers of the same cached file from mixing their bytes; the
  // last rename wins.
  const fs::path part = path.native() + "." + std::to_string(gettid());
  Descriptor file(open(part.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600));
  const bool written = file >= 0 && WriteAll(file, content) && file.Close();
  if (written) fs::rename(part, path, failed);
  if (!written || failed) fs::remove(part, failed);
}

std::optional<std::string> ReadFile(const fs::path& path) {
  std::error_code error;
  if (!fs::is_regular_file(path, error)) return std::nullopt;
  std::ifstream file(path, std::ios::binary);
  if (!file) return std::nullopt;
  std::string content(fs::file_size(path, error), '\0');
  file.read(content.data(), static_cast<std::streamsize>(content.size()));
  if (file.bad()) return std::nullopt;
  // The file may have become shorter since its size was read; the unread rest would be zeros.
  content.resize(static_cast<size_t>(file.gcount()));
  return content;
}

bool WriteFile(const fs::path& path, std::string_view content) {
  if (Replace(path, content)) return true;
  Error("Files", "cannot write {}: {}", path.string(), std::strerror(errno));
  return false;
}

bool SetAside(const fs::path& path) {
  std::error_code error;
  fs::path aside;
  // The empty path forces the first round. If ".damaged-1" exists, the second round tries
  // ".damaged-2".
  for (int number = 1; aside.empty() || fs::exists(aside, error); ++number)
    aside = path.native() + ".damaged-" + std::to_string(number);
  fs::rename(path, aside, error);
  if (error)
    Error("Files", "cannot set {} aside: {}", path.string(), error.message());
  else
    Warn("Files", "{} is damaged; kept as {}", path.string(), aside.filename().string());
  return !error;
}
