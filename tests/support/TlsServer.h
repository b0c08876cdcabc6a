// A web server of another make on 127.0.0.1, with a certificate of its own (server.py). It answers
// with what stands in `replies`; an address that begins with /slow, /never, /half, /endless,
// /garbage, /broken or /file is answered so.
#pragma once
#include <gtest/gtest.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <string>
#include <thread>

#include "engine/platform/Build.h"
#include "engine/platform/Files.h"
#include "tests/support/Project.h"

// What a command prints, without the last line break.
inline std::string Shell(const std::string& command) {
  std::string said;
  std::FILE* pipe = popen(command.c_str(), "r");
  for (char part[4096]; const size_t got = std::fread(part, 1, sizeof part, pipe);)
    said.append(part, got);
  EXPECT_EQ(pclose(pipe), 0) << command;
  while (said.ends_with('\n')) said.pop_back();
  return said;
}

class TlsServer {
 public:
  const std::filesystem::path folder = PrivateFolder() / "server";

  explicit TlsServer(const std::string& host = "IP:127.0.0.1") {
    std::filesystem::create_directories(folder);
    Shell("cd " + folder.string() +
          " && openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2"
          " -subj /CN=toys -addext subjectAltName=" +
          host + " -keyout key.pem -out certificate.pem 2>&1");
    process_ =
        popen(("python3 " + ProjectPath("tests/support/server.py").string() + " " + folder.string())
                  .c_str(),
              "w");
    while (!ReadFile(folder / "port")) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  ~TlsServer() { pclose(process_); }

  std::string Address() const { return "https://127.0.0.1:" + *ReadFile(folder / "port"); }
  void Replies(const std::string& name, const std::string& body) { WriteFile(folder / name, body); }
  std::string Asked(const std::string& name) const {  // the last request's body
    return ReadFile(folder / (name + ".asked")).value_or("");
  }
  // The game may leave this machine's services, and believes this server.
  void Use() const {
    UseWebPeer(nullptr);
    Build::Set("online", true);
    Build::Set("trustedCertificates", (folder / "certificate.pem").string());
    Build::Set("publisherAddress", Address());
  }

 private:
  std::FILE* process_;
};
