// The machine, its language and its user. Read once from the system; tests write what they need.
#pragma once
#include <cstdint>
#include <string>

enum class Reachability { None, Local, Carrier };

enum Language : int32_t {  // players with another number read English
  Chinese = 6,
  English = 10,
  French = 14,
  German = 15,
  Italian = 21,
  Japanese = 22,
  Korean = 23,
  Portuguese = 28,
  Russian = 30,
  Spanish = 34,
  ChineseSimplified = 40,
  ChineseTraditional = 41,
};

struct DeviceFacts {
  std::string processorType;
  int processorCount = 1, processorMHz = 0;
  int memoryMB = 0;
  int32_t language = Language::English;
  std::string country;   // two capital letters
  std::string uniqueId;  // random, made at the first start
  std::string userName;  // who has logged in to the machine
  Reachability reachability = Reachability::None;
};

DeviceFacts& Device();
int32_t LanguageOfMachine();

// The uniqueId with a number that changes when the game's folder is copied, or its disk moves to
// another machine: the cloud tells a game from its copy by it.
std::string InstallationId();

void LookForNetwork();  // updates Device().reachability
