// Requests to the system: quit, restart, open the browser, copy to the clipboard. Tests read them
// in Requests(); a program without a window opens and copies nothing.
#pragma once
#include <cstddef>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct MachineRequests {
  bool quit = false, restart = false;  // at the end of the frame
  std::vector<std::string> addresses;  // opened in the browser
  std::string clipboard;
};

MachineRequests& Requests();
void ActOnRequests(bool really);  // opens and copies; off at the start

void QuitProgram();
void RestartProgram();

// Ends the program, or starts it anew if that was requested. At once, so save everything first:
// threads that bake a sound, draw a portrait or compile a shader would need seconds to stop.
[[noreturn]] void LeaveProgram(char** arguments);

// Thrown at the start when the game cannot run. key: of the text that tells the player why, in
// group "UI". about: the file or folder that is to blame.
struct CannotPlay : std::runtime_error {
  explicit CannotPlay(std::string key, std::string about = {})
      : runtime_error(about.empty() ? key : key + ": " + about),
        key(std::move(key)),
        about(std::move(about)) {}
  std::string key, about;
};

bool OpenWebAddress(std::string_view address);  // false: not http or https
bool IsWebAddress(std::string_view address);
void CopyToClipboard(std::string_view text);

struct MemoryUse {  // bytes
  size_t reserved = 0, allocated = 0, unused = 0;
};
MemoryUse MemoryOfProgram();
