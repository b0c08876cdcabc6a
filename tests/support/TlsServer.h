// A web server of another make on 127.0.0.1, with a certificate of its own (server.py). It answers
// with what stands in `replies`; an address that begins with a way to misbehave is answered so, and
// "trickle" sends two letters a second.
#pragma once
#include <gtest/gtest.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <string>
#include <thread>

#include "engine/platform/Build.h"
#include "engine/platform/Files.h"
#include "engine/platform/Web.h"
#include "engine/play/Driver.h"
#include "tests/support/Project.h"
#include "tests/support/Shell.h"

class TlsServer {
 public:
  // No answer, half of one, 100 MB, noise, status 500, the way to a file, the way to plain http.
  static constexpr const char* misbehaviours[] = {"never",  "half", "endless", "garbage",
                                                  "broken", "file", "open"};
  const std::filesystem::path folder = PrivateFolder() / "server";

  explicit TlsServer(const std::string& host = "IP:127.0.0.1") {
    std::filesystem::remove_all(folder);  // an earlier one's
    std::filesystem::create_directories(folder);
    Shell("cd " + Quoted(folder) +
          " && openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2"
          " -subj /CN=toys -addext subjectAltName=" +
          host + " -keyout key.pem -out certificate.pem 2>&1");
    const std::string server = Quoted(ProjectPath("tests/support/server.py"));
    process_ = popen(("python3 " + server + " " + Quoted(folder)).c_str(), "w");
    while (!ReadFile(folder / "port")) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  ~TlsServer() {
    pclose(process_);
    HavePatience(patience_);
  }
  static void HavePatience(int seconds) {
    secondsToAnswer = static_cast<float>(seconds);
    secondsOfSilence = seconds;
  }

  std::string Host() const { return "127.0.0.1:" + *ReadFile(folder / "port"); }
  std::string Address() const { return "https://" + Host(); }
  std::string Certificate() const { return folder / "certificate.pem"; }
  void Replies(const std::string& name, const std::string& body) const {
    WriteFile(folder / name, body);
  }
  // The last request by its name: the body, and what stood before it.
  std::string Asked(const std::string& name) const { return Read(name + ".asked"); }
  std::string Head(const std::string& name) const { return Read(name + ".head"); }

  // The game may leave this machine's services, and believes this server. "kept": it gives back
  // what was posted.
  void Use(const std::string& manner = "good") const {
    UseWebPeer(nullptr);
    Build::Set("online", true);
    Build::Set("trustedCertificates", Certificate());
    for (const char* service : {"publisherAddress", "partnerAddress", "cloudAddress"})
      Build::Set(service, Address() + "/" + manner);
  }

 private:
  std::string Read(const std::string& name) const { return ReadFile(folder / name).value_or(""); }

  std::FILE* process_;
  const int patience_ = secondsOfSilence;
};

// Frames until servers have answered. None may wait for them: a busy machine is quicker than a
// server that never answers.
inline bool HearsFromServers(const std::function<bool()>& done) {
  using Clock = std::chrono::steady_clock;
  const auto begun = Clock::now();
  while (!done() && Clock::now() < begun + std::chrono::seconds(60)) {
    const auto frame = Clock::now();
    drive::Frames(1);
    EXPECT_LT(Clock::now() - frame, std::chrono::seconds(2));
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  return done();
}
