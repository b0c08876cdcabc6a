// What the game asks of the machine around it. With a window it happens; always it is noted, so
// that tests can see it.
#pragma once
#include <cstddef>
#include <string>
#include <string_view>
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
bool OpenWebAddress(std::string_view address);  // false: not http or https
bool IsWebAddress(std::string_view address);
void CopyToClipboard(std::string_view text);

struct MemoryUse {  // bytes
  size_t reserved = 0, allocated = 0, unused = 0;
};
MemoryUse MemoryOfProgram();
