// Where the game's content lies, its own folder on this machine, and files that are never half
// written.
#pragma once
#include <sys/types.h>

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// ContentPath("world/models"). The content is where BOX_SQUAD_CONTENT says, else beside the program
// (as installed, or in the project's folder), else in the folder that the program was built from.
std::filesystem::path ContentPath(const std::filesystem::path& below = {});

// One to throw away, until the game itself asks for the player's.
const std::filesystem::path& PrivateFolder();
std::filesystem::path PlayersFolder();
// Only one game at a time, so it waits for one that ends. While another runs, `show` is asked to
// bring that process to the player: then it returns false. After three seconds it throws.
bool UsePlayersFolder(const std::function<bool(pid_t)>& show = {});
void LeavePlayersFolder();                            // another game may use it from now on
void UsePrivateFolder(std::filesystem::path folder);  // made when missing, closed to other users

// An empty one, which goes with the next of its kind or with the program. Unless told where, it
// lies in memory: there no save waits for the disk.
void UseThrowAwayFolder(std::filesystem::path below = {});

// NAME-XXXXXX, which nobody can guess and make first. Other users cannot open it.
std::filesystem::path MakeTemporaryFolder(const std::filesystem::path& name);

// For what can be made again at any time: `cache/` of the project, or the user's where that can't
// be written.
const std::filesystem::path& CacheFolder();
void UseCacheFolder(std::filesystem::path folder);  // before the first use

// Names a cached file after everything it was made from, so that it can never be out of date: any
// change makes another name. Longer ones in several calls, each with the last one's answer.
inline constexpr uint64_t kNoPrint = 14695981039346656037u;
uint64_t Fingerprint(const void* data, size_t bytes, uint64_t before = kNoPrint);

// Quicker than WriteFile and silent: what is lost is made again. Two programs may write the same
// file at once. After a power failure it may be damaged, so readers look at what they get.
void WriteCached(const std::filesystem::path& path, std::string_view content);

// None: missing or unreadable.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

// Replaces the whole file. Whatever ends the program meanwhile, the file holds the old or the new
// content. False, with a log line: nothing changed.
bool WriteFile(const std::filesystem::path& path, std::string_view content);

// Renames a damaged file to "name.damaged-1" (or the next free number), so that nothing overwrites
// it.
bool SetAside(const std::filesystem::path& path);
