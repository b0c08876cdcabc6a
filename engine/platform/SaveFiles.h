// Saved games, as a transaction: one action changes several files, gold in one and a level in
// another. Whatever ends the program, the next start finds all of these changes or none. Each file
// has a backup copy, in case the disk damages it.
#pragma once
#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>

// At once, or at the end of the SavesTogether around it. If that fails, the log tells and the old
// files stay; the next save tries again, and so does a frame every five seconds.
void SaveFile(const std::string& name, std::string content);

// Called when saves begin to fail, on a full disk for instance, and not again before one succeeds.
inline std::function<void()> whenSavesFail;

// The content saved last, even if it has not reached the disk yet. None: missing or unreadable.
std::optional<std::string> ReadSaved(const std::string& name);

std::filesystem::path CopyOfSaved(const std::string& name);  // the backup

// For other slow work with the disk. Done at once where saves wait for the disk.
void OnSavingThread(std::function<void()> work);

// True: all of it is on the disk. What is not is finished by the next start.
bool WaitUntilSaved(std::chrono::milliseconds atMost);

// Whether a save returns only when the disk has all of it. Not in the game's window, where a thread
// finishes it: no frame waits for a slow disk, and the system keeps the save if the program ends.
inline bool savesWait = true;

// The transaction: what is saved while one lives is written when the outermost ends. Every frame
// has one, and every touch.
class SavesTogether {
 public:
  SavesTogether();
  ~SavesTogether();
  SavesTogether(const SavesTogether&) = delete;
  static void EndAll();  // writes now: the program ends, so their destructors never run
};
