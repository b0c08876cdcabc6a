// The real client against a small server on this machine.
#include "engine/platform/Web.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>

#include <thread>

#include "tests/support/TestMachine.h"

namespace {
// Answers each connection with the request's body, or with what the test wants.
class EchoServer {
 public:
  EchoServer() : socket_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{
        .sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    EXPECT_EQ(bind(socket_, reinterpret_cast<sockaddr*>(&address), size), 0);
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    listen(socket_, 8);
    port_ = ntohs(address.sin_port);
    thread_ = std::thread([this] { Serve(); });
  }
  ~EchoServer() {
    shutdown(socket_, SHUT_RDWR);
    thread_.join();
    close(socket_);
  }
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(port_) + "/"; }

 private:
  void Serve() {
    for (int guest; (guest = accept(socket_, nullptr, nullptr)) >= 0; close(guest)) {
      std::string request;
      size_t head = 0, length = 0;
      for (char part[4096]; !head || request.size() < head + length;) {
        const ssize_t got = recv(guest, part, sizeof part, 0);
        if (got <= 0) break;
        request.append(part, got);
        if (head || request.find("\r\n\r\n") == request.npos) continue;
        head = request.find("\r\n\r\n") + 4;
        if (const size_t at = request.find("Content-Length: "); at != request.npos)
          length = std::stoul(request.substr(at + 16));
      }
      const bool missing = request.find("/missing") != request.npos;
      const std::string body = request.substr(head);
      const std::string reply =
          std::string(missing ? "HTTP/1.1 404 No" : "HTTP/1.1 200 OK") +
          "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
          body;
      send(guest, reply.data(), reply.size(), MSG_NOSIGNAL);
    }
  }

  int socket_, port_ = 0;
  std::thread thread_;
};

class Web : public TestMachine {
 protected:
  Web() {
    UseWebPeer(nullptr);
    Build::Set("online", true);
  }
  WebReply Ask(WebRequest request) {
    std::optional<WebReply> reply;
    Send(std::move(request), [&](const WebReply& r) { reply = r; });
    for (int i = 0; i < 1000 && !reply; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      DeliverAnswers(0.005f);
    }
    return reply.value_or(WebReply{-1, "silence", ""});
  }
  EchoServer server_;
};

TEST_F(Web, BodiesGoThereAndBackUnchanged) {
  const std::string body("零\0 &*", 7);
  EXPECT_EQ(Ask({.address = server_.Address(), .post = true, .body = body}).body, body);
}

TEST_F(Web, NothingLeavesABuildThatHasNoServer) {
  Build::Reset();
  EXPECT_EQ(Ask({.address = server_.Address(), .post = true, .body = "x"}).status, 0);
}

TEST_F(Web, EachFailureIsToldApart) {
  const WebReply missing = Ask({.address = server_.Address() + "missing"});
  EXPECT_EQ(missing.status, 404);
  EXPECT_FALSE(missing.IsGood());
  const WebReply tooLong =
      Ask({.address = server_.Address(), .post = true, .body = "12345678", .largest = 4});
  EXPECT_EQ(tooLong.status, 0);
  EXPECT_EQ(tooLong.error, "the answer is too long");
  const WebReply nobody = Ask({.address = "http://127.0.0.1:1/"});
  EXPECT_EQ(nobody.status, 0);
  EXPECT_NE(nobody.error, "");
}

TEST_F(Web, ADownloadIsWholeOrAbsent) {
  const auto file = PrivateFolder() / "update";
  EXPECT_FALSE(
      Ask({.address = server_.Address() + "missing", .post = true, .body = "x", .file = file})
          .IsGood());
  EXPECT_FALSE(std::filesystem::exists(file));
  EXPECT_TRUE(
      Ask({.address = server_.Address(), .post = true, .body = "content", .file = file}).IsGood());
  EXPECT_EQ(ReadFile(file), "content");
  EXPECT_FALSE(std::filesystem::exists(file.native() + ".part"));
}
}  // namespace
