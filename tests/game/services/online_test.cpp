// What holds for all clients of servers: the publisher's game service, the partner's, the cloud.
#include <gmock/gmock.h>

#include <map>

#include "engine/platform/Ciphers.h"
#include "engine/platform/SaveCipher.h"
#include "game/profile/OnlineDataManage.h"
#include "game/services/DovkaServiceLocal.h"
#include "game/services/KestromService.h"
#include "game/services/SdkHolder.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Offline.h"
#include "tests/support/Profile.h"
#include "tests/support/Spoilt.h"
#include "tests/support/TlsServer.h"

using testing::Each;
using testing::ElementsAre;
using testing::ExitedWithCode;
using testing::KilledBySignal;
using testing::Pair;

namespace {

constexpr const char* kCopy = "cloud-GameSave_1-ann";

// The inner lambda captures nothing, so the callback is kept in a static, and a second call before
// the first answer would replace it. The code is passed on as it came: a damaged copy is still
// heard as 1, though it isn't loaded.
void LoadCopy(const SdkCallback& hear) {
  static SdkCallback asked;
  asked = hear;
  SdkHolder::LoadFromCloud([](int code, const std::string& text) {
    if (code == 1 && OnlineDataManage::IsCopy(text))
      OnlineDataManage::_instance->LoadOnlineData(text, true);
    asked(code, text);
  });
}

// Whatever the game asks of a server.
const struct Request {
  const char *what, *path;  // its last part
  void (*ask)(const SdkCallback& hear);
} requests[] = {
    {"time", "Serverinfo", [](auto& hear) { KestromService::Serverinfo(hear); }},
    {"login", "Login", [](auto& hear) { KestromService::Login({.userID = "ann@home.com"}, hear); }},
    {"news", "GameAnoncementsWithChannel",
     [](auto& hear) { KestromService::GetAnoncementRps("0", "1", "CN", hear); }},
    {"offers", "GetActivitiesWithChannel",
     [](auto& hear) { KestromService::GetActivityRps("0", "CN", hear); }},
    {"switches", "Sync", [](auto& hear) { KestromService::SverConfig(hear); }},
    {"code", "Consume", [](auto& hear) { KestromService::RedemptionCode("toy", hear); }},
    {"version", "GetAppVersion", [](auto& hear) { KestromService::GetAppVersion("", hear); }},
    {"page", "getLoginUrl", [](auto& hear) { DovkaServiceLocal::GetLoginUrl(hear); }},
    {"path", "getLoginPath", [](auto& hear) { DovkaServiceLocal::GetLoginPath(hear); }},
    {"gift", "queryGiftInfo", [](auto& hear) { DovkaServiceLocal::QueryGiftCode("su1", hear); }},
    {"taken", "notify", [](auto& hear) { DovkaServiceLocal::ConsumeGift("su1", hear); }},
    {"arrival", "notify", [](auto& hear) { DovkaServiceLocal::Login("device", {}, hear); }},
    {"press", "data", [](auto& hear) { DovkaServiceLocal::TrackAction("e", "page", "key", hear); }},
    {"save", kCopy, [](auto& hear) { SdkHolder::SaveToCloud(hear); }},
    {"load", kCopy, LoadCopy}};

struct Online : ProfileTest {
  void SetUp() override {
    ProfileTest::SetUp();
    DropAnswers();
    KestromService::tokenid = "login-token";
    KestromService::userid = "ann";
  }

  // Each is answered in the right way; the cloud has the game of somebody with 7,000 gold.
  static std::string AnothersCopy() {
    std::string copy = OnlineDataManage::_instance->SaveOnlineData();
    // The 12 is the length of the text searched for, quotes included. A fresh profile has to hold
    // 1000 gold: otherwise find gives npos and replace throws.
    copy.replace(copy.find(R"("_gold":1000)"), 12, R"("_gold":7000)");
    copy.insert(copy.find(R"("_device_id":")") + 14, "another ");
    return copy;
  }
  void Prepare(const TlsServer& server) {
    const std::string nothing =
        EncryptDes("{}", SdkHolder::KSGameKey.substr(0, 8), Build::Text("publisherVector")).value();
    // Every path gets the general reply first. The two lines after the loop must follow it, since
    // the login needs a token and a user, and the cloud a whole copy.
    for (const Request& request : requests)
      server.Replies(request.path, R"({"code":200,"data":")" + ToBase64(nothing) + "\"}");
    server.Replies("Login", R"({"code":200,"data":{"tokenid":"login-token","userid":"ann"}})");
    server.Replies(kCopy, EncipherSave(AnothersCopy()).value());
  }

  // Sends all the requests without waiting. An answer still on its way from an earlier round would
  // be counted in this one.
  void AskAll() {
    codes.clear();
    for (const auto& [what, path, ask] : requests)
      ask({World::New("Asker"),
           [this, what = what](int code, const std::string&) { codes[what].push_back(code); }});
  }
  // 1 or 2, once or more often.
  std::map<std::string, std::vector<int>> Answers() {
    AskAll();
    // The map grows by one for each name, so a second answer to one request cannot stand in for a
    // missing answer to another.
    EXPECT_TRUE(HearsFromServers([this] { return codes.size() == std::size(requests); }));
    // Time for a second answer to show up: it would make {2, 2} of {2}, and ElementsAre(2) fails.
    drive::Frames(10);
    return codes;
  }

  std::map<std::string, std::vector<int>> codes;
};

TEST_F(Online, AServerThatMisbehavesIsToldOnceAndChangesNothing) {
  TlsServer server;
  Prepare(server);
  const std::string profile = OnlineDataManage::_instance->SaveOnlineData();
  for (const std::string manner : TlsServer::misbehaviours) {
    SCOPED_TRACE(manner);
    TlsServer::HavePatience(manner == "garbage" ? 10 : 1);  // that one does answer
    server.Use(manner);
    auto answers = Answers();
    if (manner == "garbage") {
      EXPECT_THAT(answers["load"], ElementsAre(1)) << "a damaged copy is none";
      answers.erase("load");
      answers.erase("save");  // of which the status alone is read
    }
    EXPECT_THAT(answers, Each(Pair(testing::_, ElementsAre(2))));
    EXPECT_EQ(OnlineDataManage::_instance->SaveOnlineData(), profile);
  }
  TlsServer::HavePatience(10);
  // The counterpart of the loop: the same server, late but right, gives 1 throughout and brings
  // the 7000 gold. Without it the unchanged profile above could be due to a copy that nobody can
  // load.
  server.Use("slow");
  EXPECT_THAT(Answers(), Each(Pair(testing::_, ElementsAre(1))));
  EXPECT_EQ(Player().GetGoldNumber(), 7000) << "the copy was worth taking";
}

TEST_F(Online, OnlyAServerWhoseCertificateHoldsIsAsked) {
  for (const bool isKnown : {false, true}) {
    SCOPED_TRACE(isKnown ? "of another host" : "of nobody we trust");
    const TlsServer server(isKnown ? "DNS:toys.example.com" : "IP:127.0.0.1");
    server.Use();
    if (!isKnown) Build::Set("trustedCertificates", "");
    EXPECT_THAT(Answers(), Each(Pair(testing::_, ElementsAre(2))));
    // An empty head means that no request arrived: the client must refuse before it sends
    // anything, not merely drop the answer.
    for (const Request& request : requests) EXPECT_EQ(server.Head(request.path), "");
  }
}

TEST_F(Online, SecretsStandInNoLogAndNoFile) {
  TlsServer server;
  Prepare(server);
  server.Use();
  LogRecorder log;
  Services().replies["loginUseFacebookDidComplete"] =
      R"({"Code":"200","UserName":"Ann","UserEmail":"ann@home.com","PictureURL":""})";
  SdkHolder::FbLogin(
      [](int, const std::string& account) { PlayerDataManage::_instance->SetFbUserData(account); });
  EXPECT_THAT(Answers(), Each(Pair(testing::_, ElementsAre(1))));
  // Unless the address really reached the account, not finding it below would prove nothing.
  ASSERT_EQ(SdkHolder::GetFbUserdata()->email, "ann@home.com");

  // The signatures are cut out of real requests: "Signature=" has 10 characters and 64 hex digits
  // of SHA-256 follow, "sign":" has 8 and 32 digits of MD5 follow.
  const std::string signedByAll = server.Head("data"), sign = server.Asked("Serverinfo");
  const std::vector<std::string> secrets = {
      "ann@home.com",
      "login-token",
      Build::Text("saveKey"),
      Build::Text("publisherGameKey"),
      Build::Text("partnerKey"),
      signedByAll.substr(signedByAll.find("Signature=") + 10, 64),
      sign.substr(sign.rfind(R"("sign":")") + 8, 32)};
  for (const std::string& secret : secrets) EXPECT_EQ(log.Count(secret), 0) << secret;
  for (const auto& file : std::filesystem::recursive_directory_iterator(PrivateFolder())) {
    if (!file.is_regular_file() || file.path().parent_path() == server.folder) continue;
    const std::string text = ReadFile(file).value();
    for (const std::string& secret : secrets)
      EXPECT_EQ(text.find(secret), text.npos) << secret << " in " << file.path();
  }
}

// REPLIES=100000 SEED=1 build/tests --gtest_filter='*SpoiltReplies*'
TEST_F(Online, SpoiltRepliesAreAnsweredOnceAndGrantOnlyWhatTheyHold) {
  Chance::Seed(Setting("SEED", 7));
  Build::Set("online", true);
  Build::Set("cloudAddress", "https://cloud.example.com");
  // Each copy holds the two records that decide, and another one.
  const std::string whole = AnothersCopy();
  // A record runs up to and including its '*'. In "a&1*b&2*" entry(4) is "b&2*".
  const auto entry = [&](size_t at) { return whole.substr(at, whole.find('*', at) + 1 - at); };
  const std::string deciding =
      entry(whole.find("PlayerDataManage&")) + entry(whole.find("OnlineDataManage&"));
  std::vector<std::string> copies;
  // Steps from record to record: 0, 4, 8 for the 8 characters of that example. The text has to end
  // in '*', because npos + 1 is 0 and the walk would start anew.
  for (size_t at = 0; at < whole.size(); at = whole.find('*', at) + 1)
    copies.push_back(deciding + entry(at));
  int restored = 0;
  for (int i = 0; i < Setting("REPLIES", 300); i++) {
    const Request& request = requests[i % std::size(requests)];
    // The upper bound of Chance::Int is left out, so about three in four of the other rows load a
    // copy too. LoadCopy then takes the place of the row's own request, even for "save".
    const bool isCopy = request.path == std::string(kCopy) || Chance::Int(0, 3) > 0;
    const std::string held = Spoilt(
        isCopy
            ? copies[Chance::Int(0, std::ssize(copies))]
            : R"({"code":200,"data":{"tokenid":"t-1","userid":"u","versionCode":2,"giftStatus":1}})");
    // Damage done before enciphering gets through the cipher and reaches the reading of the
    // records. About a tenth of the copies are damaged once more afterwards.
    std::string sent = isCopy ? EncipherSave(held).value() : held;
    if (isCopy && Chance::Int(0, 9) == 0) sent = Spoilt(sent);
    UseWebPeer([&](const WebRequest&) { return WebReply{200, "", sent}; });
    const int64_t before = Player().GetGoldNumber(), gems = Player().GetDiamondNumber();
    int answers = 0;
    const auto hear = [&] { answers++; };
    (isCopy ? LoadCopy : request.ask)({Player().object, hear});
    for (int frame = 0; frame < 8; frame++) DeliverAnswers(1);  // two slots, with damaged copies
    ASSERT_EQ(answers, 1) << sent;
    restored += Player().GetGoldNumber() != before;
    // An amount may change only to a number that stands in the text sent: 9000 gold needs "9000"
    // somewhere in held.
    for (const auto& [now, old] : {std::pair(Player().GetGoldNumber(), before),
                                   std::pair(Player().GetDiamondNumber(), gems)})
      ASSERT_TRUE(now == old || held.find(std::to_string(now)) != held.npos) << now << " " << held;
  }
  // Counts changes, not loads: once the profile has 7000 gold, an intact copy adds nothing. Zero
  // would mean that no copy got through and the loop tested little.
  EXPECT_GT(restored, 0);
  ExpectError("");
}

TEST_F(Online, WithoutItsSettingNothingLeavesTheMachine) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto play = [this](bool isOnline) {
    ForbidNetwork();
    UseWebPeer(nullptr);
    Build::Set("online", isOnline);
    AskAll();
    drive::Load("Loding");
    // Thirty seconds of play, each with 10 ms of real time in which other threads can get to the
    // network.
    for (int second = 0; second < 30; second++) {
      drive::Seconds(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    // Code 0 takes arrival in the city, so a game that got stuck on the way doesn't pass as a
    // silent one. _Exit skips destructors and exit handlers.
    std::_Exit(World::SceneName() == "Scene_city_01" ? 0 : 1);
  };
  EXPECT_EXIT(play(false), ExitedWithCode(0), "");
  // The check on the check: the same play with the setting on must die from the forbidden call.
  EXPECT_EXIT(play(true), KilledBySignal(SIGSYS), "");
}

}  // namespace
