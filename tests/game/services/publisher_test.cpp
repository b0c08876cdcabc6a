// The client of the publisher's game service against a server of another make, over TLS, and its
// signature and cipher against the openssl command.
#include <gmock/gmock.h>

#include "engine/content/Json.h"
#include "engine/platform/Ciphers.h"
#include "engine/platform/SaveFiles.h"
#include "game/profile/OnlineDataManage.h"
#include "game/services/KestromService.h"
#include "game/services/SdkHolder.h"
#include "game/services/StaticHelper.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Profile.h"
#include "tests/support/Spoilt.h"
#include "tests/support/TlsServer.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {
using Heard = std::vector<std::string>;
using ServiceCall = void (*)(const KestromService::Callback&);

// The dashes matter: the token enters a cipher key without them, as "toke", while the login hands
// out the user with them.
constexpr const char *kUser = "us-er-1", *kToken = "to-ken-7";

void WriteTo(const KestromService::Callback& hear, bool success) { hear(success ? 1 : 2, ""); }

// Each row has the plain data of a reply, the call that asks for it and the text its callback must
// hear. The call is a plain function pointer, so the lambdas can't capture anything.
const struct Operation {
  const char *path, *data;  // what the service knows
  bool forUser;             // enciphered with the token's key, or plain
  ServiceCall call;
  const char* heard;
} operations[] = {
    {"/api/Config/Serverinfo", R"({"timestamp":1772366400})", false,
     [](const auto& hear) { KestromService::Serverinfo(hear); }, "1772366400"},
    {"/api/Anoncement/GameAnoncementsWithChannel", R"([{"anoncementid":"7"}])", false,
     [](const auto& hear) { KestromService::GetAnoncementRps("0", "1", "CN", hear); },
     R"([{"anoncementid":"7"}])"},
    {"/api/Activity/GetActivitiesWithChannel", R"([{"activityid":"8"}])", false,
     [](const auto& hear) { KestromService::GetActivityRps("0", "CN", hear); },
     R"([{"activityid":"8"}])"},
    {"/api/Config/Sync", R"({"Map":{}})", false,
     [](const auto& hear) { KestromService::SverConfig(hear); }, R"({"Map":{}})"},
    {"/api/Dedeem/Consume", R"({"Type":100})", false,
     [](const auto& hear) { KestromService::RedemptionCode("玩具 ", hear); }, R"({"Type":100})"},
    {"/api/Redeem/Consume", R"({"Type":1})", false,
     [](const auto& hear) { KestromService::ObtainItemByCode("0", "toy", hear); }, R"({"Type":1})"},
    {"/api/User/UcAccountVerify", R"({"state":{"code":1},"data":{"accountId":"uc-5"}})", false,
     [](const auto& hear) {
       KestromService::UCLoginVertify("sid",
                                      [hear](int code, const std::optional<UserGraph>& user) {
                                        hear(code, user ? user->userID : "");
                                      });
     },
     "uc-5"},
    {"/api/Feedback/Submit", R"({"code":3})", false,
     [](const auto& hear) {
       KestromService::Feedback("fun", "ann@example.com", "", "1", "toy", "CN", hear);
     },
     "3"},
    {"/api/User/Sync", R"({"Archive":"profile","Archiveversion":"4"})", true,
     [](const auto& hear) { KestromService::LoadFromCloud(hear); }, "profile"},
};

struct Publisher : ProfileTest {
  void SetUp() override {
    ProfileTest::SetUp();
    DropAnswers();
  }

  KestromService::Callback Hear() {
    return [this](int code, const std::string& text) {
      heard.push_back(std::to_string(code) + " " + text);
    };
  }
  // Waits for the first answer and returns it as code and text, such as "1 uc-5"; an empty string
  // means that none came. Clearing heard first keeps the last answer from being taken for this
  // one.
  std::string Ask(const ServiceCall& call) {
    heard.clear();
    call(Hear());
    EXPECT_TRUE(HearsFromServers([this] { return !heard.empty(); }));
    return heard.empty() ? "" : heard.front();
  }

  static std::string EncipheredByOpenssl(const std::string& text, const std::string& key) {
    WriteFile(PrivateFolder() / "plain", text);
    // DES belongs to OpenSSL's legacy provider, and naming one provider turns off the automatic
    // loading of the default, so both are named. -A keeps the base64 on one line, which the JSON
    // string around it needs.
    return Shell("openssl enc -des-cbc -provider legacy -provider default -base64 -A -K " +
                 ToHex(key) + " -iv " + ToHex(Build::Text("publisherVector")) + " -in " +
                 (PrivateFolder() / "plain").string());
  }
  // What a request must be signed with, by another program's sorting and hashing.
  static std::string SignedByOthers(const std::string& request) {
    const JsonNode body = JsonNode::Parse(request);
    std::string values = SdkHolder::KSGameKey;
    // One value to a line, without its name, and without the signature itself. A value with a line
    // break would count as two here.
    for (int i = 0; i < body.Count(); i++)
      if (body.KeyAt(i) != "sign") values += "\n" + body[body.KeyAt(i)].Text();
    WriteFile(PrivateFolder() / "values", values);
    // Byte order puts capitals before small letters: a key K with the values b and a gives K&a&b.
    // The final newline is removed before hashing, and the digest is written in capitals.
    return Shell("LC_ALL=C sort " + (PrivateFolder() / "values").string() +
                 " | paste -sd '&' | tr -d '\\n' | openssl md5 -r | cut -c1-32 | tr a-f A-F");
  }

  Heard heard;
};

TEST_F(Publisher, EachOperationIsSignedAndUnderstoodOverTls) {
  TlsServer server;
  server.Use();
  const std::string key = SdkHolder::KSGameKey;
  // The login has to come first: its token is what the last row is enciphered with and sends
  // along.
  server.Replies("Login", fmt::format(R"({{"code":200,"data":{{"tokenid":"{}","userid":"{}"}}}})",
                                      kToken, kUser));
  EXPECT_EQ(Ask([](const auto& hear) {
              KestromService::Login({.nickName = "Ann", .userID = "ann@example.com"}, hear);
            }),
            std::string("1 ") + kUser);
  for (const Operation& operation : operations) {
    SCOPED_TRACE(operation.path);
    const std::string path = operation.path, name = path.substr(path.rfind('/') + 1);
    // Both keys have eight characters. A user's has four of the token to-ken-7 with its dashes
    // left out, then four of the game's key.
    const std::string used = operation.forUser ? "toke" + key.substr(0, 4) : key.substr(0, 8);
    // Set just before each call, because rows share names: Consume and Sync each end two paths.
    // The code is the text 2000 here, where the login had the number 200; both mean success.
    server.Replies(
        name, "{\"code\":\"2000\",\"data\":\"" + EncipheredByOpenssl(operation.data, used) + "\"}");
    EXPECT_EQ(Ask(operation.call), std::string("1 ") + operation.heard);
    const std::string asked = server.Asked(name);
    EXPECT_EQ(JsonNode::Parse(asked)["sign"].Text(), SignedByOthers(asked));
    EXPECT_EQ(JsonNode::Parse(asked)["token"].Text(), operation.forUser ? kToken : "");
  }
  EXPECT_EQ(KestromService::GameServerArchiveversion, 4);
}

TEST_F(Publisher, PlainAnswersOfTheServiceAreUnderstood) {
  TlsServer server;
  server.Use();
  // The reply is the example in the document on releasing, so an example that the client can't
  // read fails here.
  server.Replies("GetAppVersion", ExampleAfter("**6. Publish.**", "docs/release.md"));
  const ServiceCall version = [](const auto& hear) { KestromService::GetAppVersion("", hear); };
  const ServiceCall ofChannel = [](const auto& hear) {
    KestromService::GetGameServerVersion(3, hear);
  };
  EXPECT_THAT(Ask(version), testing::StartsWith(R"(1 {"versionCode":2,)"));
  // The same reply is a failure to one caller, which hears the code, and a success to the other,
  // which hears the data.
  server.Replies("GetAppVersion", R"({"code":2100,"data":5})");
  EXPECT_EQ(Ask(version), "2 2100");
  EXPECT_EQ(Ask(ofChannel), "1 5");
  EXPECT_EQ(JsonNode::Parse(server.Asked("GetAppVersion"))["channel"].Text(), "3");

  const ServiceCall upload = [](const auto& hear) {
    KestromService::UploadScore("board", 70, "", [hear](bool ok) { WriteTo(hear, ok); });
  };
  const ServiceCall rank = [](const auto& hear) {
    KestromService::GetUserRank("board", [hear](const std::optional<KestromScore>& score) {
      hear(score ? 1 : 2, score ? fmt::format("{} {}", score->rank, score->value) : "");
    });
  };
  server.Replies("UploadScore", R"({"code":200})");
  EXPECT_EQ(Ask(upload), "1 ");
  // The data is JSON inside a JSON string, and the score doesn't fit in 32 bits.
  server.Replies("GetUserRank", R"({"code":200,"data":"{\"score\":5000000000,\"rank\":3}"})");
  EXPECT_EQ(Ask(rank), "1 3 5000000000");
  server.Replies("GetUserRank", R"({"code":200,"data":"none"})");
  EXPECT_EQ(Ask(rank), "2 ");
}

TEST_F(Publisher, ALoginWithoutAUserLeavesTheLastOne) {
  KestromService::userid = kUser;
  // No user, a token alone, a user with a null token, and a list instead of an object: even the
  // third, which names a user, must leave userid alone.
  for (const char* data : {"{}", R"({"tokenid":"t"})", R"({"userid":"u","tokenid":null})", "[]"}) {
    UseWebPeer([data](const WebRequest&) {
      return WebReply{200, "", std::string("{\"code\":200,\"data\":") + data + "}"};
    });
    EXPECT_EQ(Ask([](const auto& hear) { KestromService::Login({}, hear); }), "2 其他") << data;
    EXPECT_EQ(KestromService::userid, kUser);
  }
}

// ---------------------------------------------------------------------------------- spoilt replies
void ReadNews(int code, const std::string& text) {
  // The list is stored only if it could be read; otherwise the profile keeps the one it has.
  if (auto news = StaticHelper::UnSerialAnoncement(code, text))
    PlayerDataManage::_instance->SetanoncementRps(std::move(*news));
}
void ReadOffers(int code, const std::string& text) {
  if (const auto offers = StaticHelper::UnSerialKestromActivities(code, text))
    PlayerDataManage::_instance->SetactivitiesRes(*offers);
}

// REPLIES=100000 SEED=1 build/tests --gtest_filter='*SpoiltReplies*'
TEST_F(Publisher, SpoiltRepliesAreAnsweredOnceAndGrantNothing) {
  Chance::Seed(Setting("SEED", 7));
  const auto money = [this] {
    return std::pair(Player().GetGoldNumber(), Player().GetDiamondNumber());
  };
  // Taken once, before the loop, so a small gain would not be forgotten from one reply to the
  // next.
  const auto before = money();
  for (int i = 0; i < Setting("REPLIES", 300); i++) {
    const Operation& operation = operations[i % std::size(operations)];
    const std::string path = operation.path, name = path.substr(path.rfind('/') + 1);
    // The content's own reply if there is one under this name, else the short one in the row.
    const std::string plain =
        ReadFile(ContentPath("Service/" + name + ".json")).value_or(operation.data);
    // Spoilt before it is enciphered, so that the damage gets through the cipher to the code that
    // reads the data.
    const std::string reply = "{\"code\":200,\"data\":\"" +
                              ToBase64(*EncryptDes(Spoilt(plain), SdkHolder::KSGameKey.substr(0, 8),
                                                   Build::Text("publisherVector"))) +
                              "\"}";
    // About one reply in five is spoilt again in its outer form, which tries the JSON, the base64
    // and the cipher.
    const std::string sent = Chance::Int(0, 4) == 0 ? Spoilt(reply) : reply;
    UseWebPeer([&](const WebRequest&) { return WebReply{200, "", sent}; });
    int answers = 0;
    // News and offers are read from the answer whatever the operation was, so both readers also
    // meet text that was meant for another.
    operation.call([&](int code, const std::string& text) {
      answers++;
      ReadNews(code, text);
      ReadOffers(code, text);
    });
    DeliverAnswers(1);
    ASSERT_EQ(answers, 1) << sent;
    ASSERT_EQ(money(), before) << sent;
  }
  ExpectError("");
}
}  // namespace
