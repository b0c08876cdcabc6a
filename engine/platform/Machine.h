// What the game asks of the machine around it. With a window it happens; always it is noted, so
// that tests can see it.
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
void ActOnRequests(bool really);  // off at the start: nothing leaves a test

void QuitProgram();
void RestartProgram();

// Ends the program at once, or starts it anew if that was asked for, once everything is saved.
// Threads that bake a sound, draw a portrait or compile a shader would need seconds to stop.
[[noreturn]] void LeaveProgram(char** arguments);

// Why there can be no game: a text of the group "UI", and the file or folder that it is about.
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
