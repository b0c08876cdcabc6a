// The real client against a small server on this machine.
#include "engine/platform/Web.h"

#include <curl/curl.h>
#include <dlfcn.h>
#include <netdb.h>

#include "engine/platform/Ciphers.h"
#include "tests/support/TestMachine.h"
#include "tests/support/TlsServer.h"

namespace {
bool nobodyKnowsNames = false;  // and nobody says so
}

// In place of the system's, for every library.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* wanted,
                           addrinfo** found) {
  static const auto look = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, __func__));
  if (nobodyKnowsNames) std::this_thread::sleep_for(std::chrono::seconds(20));
  return look(name, service, wanted, found);
}

namespace {
class Web : public TestMachine {
 protected:
  Web() { server_.Use(); }
  static WebReply Ask(WebRequest request) {
    std::optional<WebReply> reply;
    Send(std::move(request), [&](const WebReply& r) { reply = r; });
    HearsFromServers([&] { return reply.has_value(); });
    return reply.value_or(WebReply{-1, "silence", ""});
  }
  const TlsServer server_;
  const std::string kept_ = server_.Address() + "/kept/";
};

TEST_F(Web, BodiesGoThereAndBackUnchanged) {
  const std::string body("零\0 &*", 7);
  EXPECT_EQ(Ask({.address = kept_ + "body", .post = true, .body = body}).body, body);
}

TEST_F(Web, NothingLeavesABuildThatHasNoServer) {
  Build::Reset();
  EXPECT_EQ(Ask({.address = kept_ + "body"}).error, "this build has no server");
}

TEST_F(Web, EachFailureIsToldApart) {
  server_.Replies("long", "12345678");
  const struct {
    std::string address;
    int status;
    std::string error;
  } failures[] = {
      {kept_ + "missing", 404, "HTTP 404"},
      {kept_ + "long", 0, "the answer is too long"},
      {"http://" + server_.Host() + "/kept/long", 0, "not an https address"},
      {server_.Address() + "/open/long", 0, curl_easy_strerror(CURLE_UNSUPPORTED_PROTOCOL)},
      {"https://127.0.0.1:1", 0, curl_easy_strerror(CURLE_COULDNT_CONNECT)}};
  for (const auto& [address, status, error] : failures) {
    const WebReply reply = Ask({.address = address, .largest = 7});
    EXPECT_EQ(reply.status, status) << address;
    EXPECT_EQ(reply.error, error) << address;
    EXPECT_FALSE(reply.IsGood());
  }
}

TEST_F(Web, APostThatIsSentElsewhereGetsThereOrFails) {
  for (const int status : {301, 302, 303, 307, 308}) {
    SCOPED_TRACE(status);
    const std::string name = fmt::format("game-{}", status);
    server_.Replies(name, "old");
    const std::string address = fmt::format("{}/{}/{}", server_.Address(), status, name);
    const bool getsThere = status >= 307;
    EXPECT_EQ(Ask({.address = address, .post = true, .body = "new"}).IsGood(), getsThere);
    EXPECT_EQ(Ask({.address = address}).body, getsThere ? "new" : "old");
  }
}

TEST_F(Web, ADownloadIsWholeAndOfItsMakerOrAbsent) {
  server_.Replies("update", std::string(3 << 20, 'u'));
  Shell("cd " + Quoted(server_.folder) +
        R"( && openssl pkey -in key.pem -pubout -outform DER -out maker
      printf 2 | cat - update | openssl dgst -sha256 -sign key.pem -out signature)");
  const Seal seal{*ReadFile(server_.folder / "maker"), *ReadFile(server_.folder / "signature"),
                  "2"};
  Seal another = seal, nobodys = seal;
  another.before = "3";
  nobodys.key = "";
  const std::filesystem::path folder = PrivateFolder() / "updates", file = folder / "update";
  using Fault = WebReply::Fault;
  const struct {
    std::string manner;
    std::optional<Seal> seal;
    size_t largest;
    Fault fault;
  } downloads[] = {
      {"half", seal, 3 << 20, Fault::Line},       {"broken", seal, 3 << 20, Fault::Line},
      {"good", another, 3 << 20, Fault::Seal},    {"good", nobodys, 3 << 20, Fault::Seal},
      {"good", seal, (3 << 20) - 1, Fault::Line}, {"good", seal, 3 << 20, Fault::Disk},
      {"good", seal, 3 << 20, Fault::None},       {"good", std::nullopt, 3 << 20, Fault::None}};
  const auto download = [&](const auto& wanted) {
    return Ask({.address = server_.Address() + "/" + wanted.manner + "/update",
                .largest = wanted.largest,
                .file = file,
                .seal = wanted.seal});
  };
  EXPECT_EQ(download(downloads[7]).fault, Fault::Disk) << "there is no folder";
  std::filesystem::create_directories(folder);
  for (const auto& wanted : downloads) {
    SCOPED_TRACE(fmt::format("{} {}", wanted.manner, static_cast<int>(wanted.fault)));
    if (wanted.fault == Fault::Disk)
      std::filesystem::create_symlink("/dev/full", folder / "update.part");
    const WebReply reply = download(wanted);
    EXPECT_EQ(reply.fault, wanted.fault);
    EXPECT_EQ(reply.IsGood(), wanted.fault == Fault::None);
    EXPECT_EQ(std::filesystem::is_empty(folder), wanted.fault != Fault::None);
  }
  EXPECT_EQ(ReadFile(file)->size(), 3u << 20);
}

TEST_F(Web, TheProgramEndsWhileANameIsStillLookedUp) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto begun = std::chrono::steady_clock::now();
  const auto quit = [] {
    nobodyKnowsNames = true;
    Send({.address = "https://toys.example.com"}, [](const WebReply&) {});
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    std::exit(0);
  };
  EXPECT_EXIT(quit(), testing::ExitedWithCode(0), "");
  EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(15));
}
}  // namespace
