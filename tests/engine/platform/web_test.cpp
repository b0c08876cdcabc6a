// The real client against a small server on this machine.
#include "engine/platform/Web.h"

#include <thread>

#include "tests/support/EchoServer.h"
#include "tests/support/TestMachine.h"

namespace {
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
