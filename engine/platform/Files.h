// Where content, saves and caches lie, and how to read and write files so that none is ever half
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

// Where this program keeps saves and settings. Only the game itself uses the player's, which he has
// in ~/.local/share; tools and tests get a temporary one.
const std::filesystem::path& PrivateFolder();
std::filesystem::path PlayersFolder();
// Locks it, so that only one game uses it. Throws when another still does after three seconds, or
// returns false when `show` has brought that process's window to the player.
bool UsePlayersFolder(const std::function<bool(pid_t)>& show = {});
void LeavePlayersFolder();                            // unlocks it
void UsePrivateFolder(std::filesystem::path folder);  // made when missing, closed to other users

// A new temporary one, deleted by the next call or with the program. It lies in memory unless told
// where: there no save waits for the disk.
void UseThrowAwayFolder(std::filesystem::path below = {});

// A new folder NAME-XXXXXX that no other user can open, or make first.
std::filesystem::path MakeTemporaryFolder(const std::filesystem::path& name);

// For what can be made again at any time: `cache/` of the project, or the user's where that can't
// be written.
const std::filesystem::path& CacheFolder();
void UseCacheFolder(std::filesystem::path folder);  // before the first use

// A hash, to name a cached file after everything that it is made from: after any change it has
// another name, so it is never out of date. Several calls: each takes the last one's answer.
inline constexpr uint64_t kNoPrint = 14695981039346656037u;
uint64_t Fingerprint(const void* data, size_t bytes, uint64_t before = kNoPrint);

// Quicker than WriteFile, and silent when it fails. After a power failure the file may be damaged,
// so readers check what they get.
void WriteCached(const std::filesystem::path& path, std::string_view content);

// None: missing or unreadable.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

// Replaces the file in one step: whatever ends the program meanwhile, it holds the old or the new
// content. False, with an error in the log: the old.
bool WriteFile(const std::filesystem::path& path, std::string_view content);

// Renames a damaged file to "name.damaged-1", or the next free number: nothing overwrites it there.
bool SetAside(const std::filesystem::path& path);
