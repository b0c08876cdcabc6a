// Every saved file has a copy, see SaveFiles.h. One that is damaged comes back from there and costs
// no other file: what can be read stays as it is.
#pragma once
#include <map>
#include <string>

enum class SaveState {
  Sound,
  FromCopy,
  FromOlderCopy,  // without what has changed since
  Lost            // with its copy
};

// By name; what was never there is not among them. Before anybody reads one of them. Throws when
// saves belong to a build with another save key or to another user, and changes nothing.
std::map<std::string, SaveState> RestoreSaves();

// What is lost stays where it is until then, so that the next start finds that too. What has been
// saved anew stays.
void PutLostAside(const std::map<std::string, SaveState>& states);
