// Web requests: asked in the game's frame, done beside it, answered on a later frame (see
// Answers.h).
#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

// Who made a file: his signature of the text `before` and all of the file (SHA-256).
struct Seal {
  std::string key;  // his public key, DER
  std::string signature;
  std::string before;
};

// A silent server holds nobody up, a long answer may take its time while it comes.
inline float secondsToAnswer = 10;  // in all
inline int secondsOfSilence = 10;   // then the line is dead, whatever the request's own limit

struct WebRequest {
  std::string address;  // https alone, wherever it leads; certificates are checked
  bool post = false;
  std::string body;
  std::vector<std::string> headers;   // "Name: value"
  float timeLimit = secondsToAnswer;  // 0: none, for downloads
  size_t largest = 16 << 20;          // bytes; a longer answer is an error
  std::filesystem::path file;  // when set, the answer is written there instead, whole or not at all
  std::optional<Seal> seal;    // which that file must bear
  std::function<void(int64_t now, int64_t total)> progress;  // bytes, told on the main loop
};

struct WebReply {
  enum class Fault { None, Line, Disk, Seal };

  int status = 0;     // 0: no answer came
  std::string error;  // for a person; empty when all went well
  std::string body;
  Fault fault = Fault::None;  // what kept a file from coming
  bool IsGood() const { return status >= 200 && status < 300 && error.empty(); }
};

void Send(WebRequest request, std::function<void(const WebReply&)> answer);

// Answers in place of the network: for tests, and for play without one. None: the network itself,
// if the build setting "online" allows it.
void UseWebPeer(std::function<WebReply(const WebRequest&)> peer);
