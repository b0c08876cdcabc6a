// Signed requests to the partner, and the server's clock.
#include <curl/curl.h>
#include <gmock/gmock.h>

#include "engine/content/Json.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/play/Driver.h"
#include "game/services/AWSV4Auth.h"
#include "game/services/DovkaServiceLocal.h"
#include "game/services/LocalPeer.h"
#include "game/services/NetworkCheck.h"
#include "game/services/SdkTools.h"
#include "tests/support/Profile.h"
#include "tests/support/TlsServer.h"

using testing::HasSubstr;

namespace {

// Gives the value of one header, from behind the newline, the name and ": " (hence name.size() +
// 3) up to the end of the line. The header must be in the request. The newline in front keeps a
// name from matching the tail of a longer one.
std::string HeaderIn(const std::string& request, const std::string& name) {
  const size_t at = request.find("\n" + name + ": ") + name.size() + 3;
  return request.substr(at, request.find('\n', at) - at);
}

// curl signs the host as well.
TEST(Signature, IsTheOneThatCurlSends) {
  const TlsServer server;
  const struct {
    std::string method, path, body;
    AWSV4Auth::Pairs query;
  } requests[] = {{"GET", "/gifts/v1/one", "", {{"accountId", "A/1零"}, {"gameId", "2004"}}},
                  {"POST", "/gifts/v1/notify", R"({"gameId":"2004"})", {}}};
  for (const auto& [method, path, body, query] : requests) {
    std::string address = server.Address() + path;
    for (const auto& [name, value] : query)
      address +=
          (address.find('?') == address.npos ? "?" : "&") + name + "=" + PercentEncoded(value);
    CURL* curl = curl_easy_init();
    curl_easy_setopt(curl, CURLOPT_CAINFO, server.Certificate().c_str());
    curl_easy_setopt(curl, CURLOPT_URL, address.c_str());
    curl_easy_setopt(curl, CURLOPT_AWS_SIGV4, "aws:amz:sg:playvane-external-game");
    curl_easy_setopt(curl, CURLOPT_USERPWD, "KEYID:secret/of+curl");
    // curl keeps only the pointer, so body has to live until curl_easy_perform is done. Setting it
    // also turns the request into a POST.
    if (!body.empty()) curl_easy_setopt(curl, CURLOPT_POSTFIELDS, body.c_str());
    // Without a write function curl prints the answer to standard output. The plus makes a plain
    // function pointer, which a variadic call needs.
    curl_easy_setopt(
        curl, CURLOPT_WRITEFUNCTION, +[](char*, size_t, size_t n, void*) { return n; });
    ASSERT_EQ(curl_easy_perform(curl), CURLE_OK);
    curl_easy_cleanup(curl);

    const std::string head = server.Head(path.substr(path.rfind('/') + 1));
    // The date is signed too, so ours takes the one that curl sent; the machine's clock may have
    // gone on a second since.
    const AWSV4Auth ours{.accessKeyID = "KEYID",
                         .secretAccessKey = "secret/of+curl",
                         .regionName = "sg",
                         .serviceName = "playvane-external-game",
                         .httpMethodName = method,
                         .canonicalURI = path,
                         .queryParametes = query,
                         .awsHeaders = {{"host", server.Host()}},
                         .payload = body,
                         .xAmzDate = HeaderIn(head, "X-Amz-Date")};
    EXPECT_EQ(ours.GetAwsv4Sign(), HeaderIn(head, "Authorization"));
  }
}

class Partner : public ProfileTest {
 protected:
  void SetUp() override {
    ProfileTest::SetUp();
    // The login's traffic has to be over before the peer changes, or asked_ could hold a request
    // that the test did not make.
    DeliverAnswers(10);  // the login
    DeliverAnswers(10);
    UseWebPeer([this](const WebRequest& request) {
      asked_ = request;
      return reply_;
    });
  }

  // The callback writes into a local, so the answer has to come in the one delivery before the
  // return. Without an answer the pair stays {0, ""}, and 0 is neither success (1) nor failure
  // (2).
  std::pair<int, std::string> Answer(const std::function<void(SdkCallback)>& ask) {
    std::pair<int, std::string> answer;
    ask({World::New("Asker"), [&](int code, const std::string& text) { answer = {code, text}; }});
    DeliverAnswers(1);
    return answer;
  }
  static void AskForGift(SdkCallback callback) {
    DovkaServiceLocal::QueryGiftCode("su 1", std::move(callback));
  }

  WebRequest asked_;
  WebReply reply_{200, "", R"({"code":200,"data":{"giftStatus":1}})"};
};

TEST_F(Partner, RequestsAreSignedOverTheirSortedMembers) {
  DovkaServiceLocal::SetAccountId("A1");
  // The address below lists gameId first, but the signature is made over the members sorted by
  // name.
  const AWSV4Auth::Pairs sorted{{"accountId", "A1"}, {"gameId", "2004"}, {"giftId", "su 1"}};
  AWSV4Auth expected{.accessKeyID = Build::Text("partnerKeyId"),
                     .secretAccessKey = Build::Text("partnerKey"),
                     .regionName = "sg",
                     .serviceName = "playvane-external-game",
                     .httpMethodName = "GET",
                     .canonicalURI = "/api/external/transfer/v1/queryGiftInfo",
                     .queryParametes = sorted,
                     .xAmzDate = "20260301T120000Z"};
  EXPECT_EQ(Answer(AskForGift), std::pair(1, reply_.body));
  EXPECT_THAT(asked_.address, testing::EndsWith("?gameId=2004&accountId=A1&giftId=su%201"));
  EXPECT_THAT(asked_.headers, testing::Contains("Authorization: " + expected.GetAwsv4Sign()));

  Answer([](SdkCallback callback) { DovkaServiceLocal::ConsumeGift("su1", callback); });
  // The date is the test's clock in milliseconds: 20260301T120000Z is 1772366400 seconds, times
  // 1000.
  const std::string members = R"("callbackNotifyType":"GET_GIFT","date":1772366400000)";
  EXPECT_EQ(
      asked_.body,
      R"({"gameId":"2004","accountId":"A1","notifyData":"{\"giftId\":\"su1\"}",)" + members + "}");
  expected.httpMethodName = "POST";
  expected.canonicalURI = "/api/external/transfer/v1/callback/notify";
  expected.queryParametes = {};
  // The same members as in the body sent, but in the order of their names: the signature covers
  // this text and not the body as it goes out. The inner quotes stay escaped because notifyData is
  // itself JSON in a string.
  expected.payload = R"({"accountId":"A1",)" + members +
                     R"(,"gameId":"2004","notifyData":"{\"giftId\":\"su1\"}"})";
  EXPECT_THAT(asked_.headers, testing::Contains("Authorization: " + expected.GetAwsv4Sign()));

  const std::string page =
      DovkaServiceLocal::SignInUrl("https://gifts.example.com/in", "/in", 720, 1280, "android");
  // The dot stands for the question mark, which is an operator in a regular expression. Of the
  // signature only the kind of digits is checked here, not the value.
  EXPECT_THAT(page, testing::MatchesRegex(
                        "https://gifts.example.com/in.gameId=2004&accountId=A1&signature=[0-9a-f]*"
                        "&x-amz-date=20260301T120000Z&width=720&height=1280&os=android"));
}

TEST_F(Partner, EachFailureHasItsWords) {
  // A code may be text or a number. 401 gets its own words and the whole body; text that isn't
  // JSON counts as code 0, and a reply with status 0 as -1 with the message that came with it.
  const struct {
    WebReply reply;
    std::string words;
  } cases[] = {{{200, "", R"({"code":"401"})"}, R"(code = 401,msg = {"code":"401"},签名验证失败)"},
               {{200, "", R"({"code":7})"}, "code = 7,\r\nmsg = "},
               {{200, "", "no JSON"}, "code = 0,\r\nmsg = "},
               {{0, "no way there", ""}, "code = -1,\r\nmsg = no way there"}};
  for (const auto& [reply, words] : cases) {
    reply_ = reply;
    EXPECT_EQ(Answer(AskForGift), std::pair(2, words));
  }
}

TEST_F(Partner, IsPlayedByThisMachine) {
  UseLocalPeer();
  EXPECT_EQ(Answer(AskForGift),
            std::pair(1, std::string(R"({"code":200,"data":{"giftStatus":1}})")));
  EXPECT_EQ(Answer(DovkaServiceLocal::GetLoginPath),
            std::pair(1, std::string(R"({"code":200,"data":"/box-squad/friends"})")));
}

TEST_F(Partner, HearsOfTheDaysFirstLogin) {
  // A day later the login counts as the first of its day. asked_ keeps just the last request, so
  // the notice has to be the last thing sent.
  MoveClock(std::chrono::hours(24));
  SdkHolder::Init();
  DeliverAnswers(1);
  DeliverAnswers(1);
  const JsonNode body = JsonNode::Parse(asked_.body);
  EXPECT_EQ(body["callbackNotifyType"].Text(), "LOGIN");
  EXPECT_THAT(
      body["notifyData"].Text(),
      HasSubstr(R"("gold":"1000","diamond":"0","level":"0","military":"0","heroNum":"1"})"));
}

// A clock that is wrong by two minutes or more is not believed.
TEST_F(Partner, TheServersTimeIsAskedForUntilItComes) {
  Device().reachability = Reachability::None;
  NetworkCheck& check = *World::New("Network")->Add<NetworkCheck>();
  drive::Seconds(16);
  EXPECT_EQ(Reported("NetWorkFaied_nowork_y"), 2);
  Device().reachability = Reachability::Local;
  UseLocalPeer({{"Serverinfo", R"({"timestamp":"soon"})"}});
  drive::Seconds(10);
  EXPECT_EQ(Reported("NetWorkFailed_y"), 1);
  const int own = Sdk::TimeTool::GetSecTime();
  for (const int ahead : {-120, -119, 119, 120}) {
    UseLocalPeer({{"Serverinfo", fmt::format(R"({{"timestamp":{}}})", own + ahead)}});
    check.GetServerTime_New();
    DeliverAnswers(1);
    // With 119 ServerTime stays at the machine's own time, giving 0; with 120 the server's time is
    // taken over whole. The step from -120 to -119 also shows that an earlier correction is
    // dropped.
    EXPECT_EQ(NetworkCheck::ServerTime() - own, std::abs(ahead) < 120 ? 0 : ahead);
  }
}

TEST_F(Partner, APublicPageTellsTheTimeToo) {
  std::string page = "<html>busy</html>";
  // Only this one address answers 200, so the time can't come from elsewhere. The page is held by
  // reference, so its later change reaches the next try.
  UseWebPeer([&](const WebRequest& request) {
    return WebReply{request.address == Build::Text("timePage") ? 200 : 404, "", page};
  });
  NetworkCheck::SetServerTime(0);
  World::New("Network")->Add<NetworkCheck>()->GetServerTime();
  drive::Seconds(1);
  EXPECT_LT(NetworkCheck::ServerTime(), 60);
  page = "1900000000.25";
  drive::Seconds(20);
  // The page may have been read early in the 20 seconds and the clock has run since, hence 20 and
  // one more to spare.
  EXPECT_NEAR(NetworkCheck::ServerTime(), 1'900'000'000, 21);
}

}  // namespace
