// Web requests, HTTPS alone. They run in the background; answers come as Answers.h says.
#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

// A signature that a downloaded file must have: of the text `before`, then the file (SHA-256).
struct Seal {
  std::string key;  // the signer's public key, DER
  std::string signature;
  std::string before;
};

// Timeouts. A download has only the second: it may take long while data keeps coming.
inline float secondsToAnswer = 10;  // for all of an answer
inline int secondsOfSilence = 10;   // without any data

struct WebRequest {
  std::string address;  // https alone, wherever it leads; certificates are checked
  bool post = false;
  std::string body;
  std::vector<std::string> headers;   // "Name: value"
  float timeLimit = secondsToAnswer;  // 0: none, for downloads
  size_t largest = 16 << 20;          // bytes; a longer answer is an error
  std::filesystem::path file;  // when set, the answer is written there instead, whole or not at all
  std::optional<Seal> seal;    // checked before that file is kept
  std::function<void(int64_t now, int64_t total)> progress;  // bytes; on the main thread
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
