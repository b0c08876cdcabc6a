// The files of the private folder that hold what the player has. One action changes several of
// them: gold goes in one, a level comes in another. Whatever ends the program, the next start finds
// all of these changes or none. Each file has a copy of the same moment: a disk may spoil one of
// the two.
#pragma once
#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>

// At once, or with the others of its SavesTogether. On an error, which is logged, the old files
// stay. The next save tries them all again, and so does a frame every five seconds.
void SaveFile(const std::string& name, std::string content);

// Called when saves begin to fail: a full disk, a folder that can't be written. Not again before
// one succeeds. Set later, it is called for those that fail already.
inline std::function<void()> whenSavesFail;

// What was saved last, on disk yet or not. None: missing or unreadable.
std::optional<std::string> ReadSaved(const std::string& name);

std::filesystem::path CopyOfSaved(const std::string& name);

// Work with the disk that no frame waits for: done at once, or by the thread that writes the saves.
void BesideSaving(std::function<void()> work);

// True: all of it is on the disk. What is not is finished by the next start.
bool WaitUntilSaved(std::chrono::milliseconds atMost);

// Saving waits until the disk has it all. Not in the game's window: there a save counts, and no end
// of the program loses it any more, while a slow disk takes its time to write it down.
inline bool savesWait = true;

// What is saved while one lives is kept when the outermost ends. Every frame has one, and every
// touch.
class SavesTogether {
 public:
  SavesTogether();
  ~SavesTogether();
  SavesTogether(const SavesTogether&) = delete;
  static void EndAll();  // the running ones never end: the program does
};
