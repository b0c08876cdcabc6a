/*
 * Builds the JSON requests to the publisher's service, signs and posts them, and turns each reply
 * into the 1 or 2 of a callback. PostJson fills in the common members, signs and sends; AskForData
 * sits on top of it and deciphers "data". Login has to succeed before anything that uses OfUser or
 * GetDescryptKey, because it stores the userid and tokenid they read. SdkHolder needs its game id
 * and key before the first request: the key goes into the signature and also supplies the cipher
 * keys. CommitArchive keeps the archive version that SaveToCloud counts on from.
 */
#include "game/services/KestromService.h"

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>

#include "engine/content/Json.h"
#include "engine/platform/Answers.h"
#include "engine/platform/AtQuit.h"
#include "engine/platform/Build.h"
#include "engine/platform/Ciphers.h"
#include "engine/platform/Log.h"
#include "engine/platform/Web.h"
#include "engine/time/Chance.h"
#include "game/services/SdkHolder.h"
#include "game/services/SdkTools.h"

// Back to the state before a login. The -1 matters: SaveToCloud takes it to mean that no archive
// has come yet.
AT_QUIT(KestromService::userid = KestromService::tokenid = "", KestromService::user = {},
        KestromService::GameServerArchiveversion = -1)

namespace {
using Json = nlohmann::ordered_json;  // members are sent in the order in which they were set
using ServiceAnswer = KestromService::Callback;

constexpr const char* kKestrom = "KestromService";

// DES takes a key of eight bytes. PostJson turns away a shorter game key, so a reply that reaches
// AskForData has all eight to be read with.
std::string KeyPrefix() { return SdkHolder::KSGameKey.substr(0, 8); }

// A string is taken without its JSON quotes, as they would change the hash; null counts as empty
// text, and a number becomes its digits.
std::string TextOf(const Json& value) {
  return value.is_null() ? "" : value.is_string() ? value.get<std::string>() : value.dump();
}

// Only the values count, not their names, and the game key is sorted in among them. Values "b" and
// "a" with the key "K" give the hash of "K&a&b". An empty value still takes its place and its "&".
std::string Signature(const Json& request) {
  std::vector<std::string> values;
  for (const Json& value : request) values.push_back(TextOf(value));
  values.push_back(SdkHolder::KSGameKey);
  return KestromService::EncrpytParam(std::move(values));
}

// What is wrong with an answer; empty when nothing is.
std::string CheckError(const WebReply& reply) {
  if (!reply.error.empty()) {  // there is no network: no news for the log
    Debug(kKestrom, "CheckErrcode : code = -1, Msg = {}", reply.error);
    return reply.error;
  }
  // An empty text marks a success, so four codes pass and not 200 alone.
  static const std::map<int64_t, const char*> messages = {{200, ""},
                                                          {2000, ""},
                                                          {2100, ""},
                                                          {2200, ""},
                                                          {4001, "错误的随机数"},
                                                          {4002, "错误的时间"},
                                                          {4003, "错误的签名"},
                                                          {4004, "错误的游戏"},
                                                          {4005, "错误的授权"},
                                                          {4006, "错误的订单"},
                                                          {4007, "错误的标识"},
                                                          {4008, "用户登录异常"},
                                                          {4009, "服务器维护中"},
                                                          {4010, "验证码错误或者已过期"},
                                                          {4011, "实名制验证失败"},
                                                          {4012, "登陆奖励领取失败"},
                                                          {5001, "vip每日奖励领取失败"}};
  const int64_t code = JsonNode::Parse(reply.body)["code"].Integer();
  const auto known = messages.find(code);
  // A code that is not in the table is a failure too and gets the general message.
  const std::string message = known != messages.end() ? known->second : "其他";
  if (!message.empty()) Warn(kKestrom, "CheckErrcode : code = {0}, Msg = {1}", code, message);
  return message;
}

// Requests that act for the user who has logged in begin with him; PostJson fills the empty ones.
Json OfUser(const Json& members) {
  // These five fix only the order of the text that is sent; the signature does not depend on it,
  // since the values are sorted.
  Json request = {{"userid", KestromService::userid},
                  {"token", KestromService::tokenid},
                  {"gameid", ""},
                  {"nonce", ""},
                  {"timestamp", 0}};
  // A member of the same name would replace one of the five; the others are appended behind them.
  request.update(members);
  return request;
}

// Without line breaks, and with characters beyond ASCII left unescaped. Bytes that are not valid
// UTF-8 are replaced, where the default would throw.
std::string Compact(const Json& json) {
  return json.dump(-1, ' ', false, Json::error_handler_t::replace);  // as it was typed
}

// Without what is secret, or says who somebody is.
std::string Shown(Json request) {
  // The request came by value, so what is sent keeps these members. Erasing a name that is absent
  // does nothing.
  for (const char* secret : {"token", "ucSid", "markid", "contact", "documentinfo", "archive"})
    request.erase(secret);
  return Compact(request);
}

constexpr float kPatience = 1000;  // seconds, for requests of a user

// Answers 1 with the whole reply, or 2 with what went wrong.
void PostJson(const std::string& path, Json request, ServiceAnswer callback,
              float timeLimit = secondsToAnswer) {
  // The callback is called unchecked from here on, so it must not be empty: callers pass a lambda
  // that tests their own. The key needs eight characters because KeyPrefix cuts the cipher key
  // from it.
  if (SdkHolder::KSGameId.empty() || SdkHolder::KSGameKey.size() < 8) {
    Error(kKestrom, "no game id or key is set: {} was not asked", path);
    AnswerLater([callback] { callback(2, "其他"); });
    return;
  }
  // These three overwrite the placeholders of OfUser. They have to be set before the signature is
  // made, as it covers their values.
  request["nonce"] = std::to_string(Chance::Int(0, 100'000'000));
  request["timestamp"] = Sdk::TimeTool::GetSecTime();
  request["gameid"] = SdkHolder::KSGameId;
  Debug(kKestrom, "PostJson:Url={},data={}", path, Shown(request));
  // Comes after every other member: one that is added or changed later would not be covered.
  // "sign" itself is not among the values, and the log line above does not show it.
  request["sign"] = Signature(request);

  const std::string server =
      SdkHolder::IsChiese() ? Build::Text("publisherAddressCH") : Build::Text("publisherAddress");
  WebRequest post{
      .address = server + path,
      .post = true,
      .body = Compact(request),
      .headers = {"Content-Type: application/json;charset=utf-8", "av: " + Build::Text("version")},
      .timeLimit = timeLimit};
  Send(std::move(post), [callback](const WebReply& reply) {
    // An HTTP error and a refusal by the service end up alike as 2; only the message tells them
    // apart.
    const std::string wrong = CheckError(reply);
    wrong.empty() ? callback(1, reply.body) : callback(2, wrong);
  });
}

// As PostJson, but answers with the deciphered "data" alone.
void AskForData(const std::string& path, Json request, ServiceAnswer callback) {
  PostJson(path, std::move(request), [callback](int code, const std::string& text) {
    if (!callback) return;
    if (code != 1) return callback(2, text);
    // Data that cannot be deciphered still arrives under 1, as the text it came in, because
    // DecryptDES hands back its input.
    callback(1, KestromService::DecryptDES(JsonNode::Parse(text)["data"].Text(), KeyPrefix()));
  });
}

// Orders texts as if they were UTF-16: characters above U+FFFF come before U+E000 to U+FFFF.
bool IsBefore(const std::string& a, const std::string& b) {
  // In UTF-8, U+E000 to U+FFFF begin with EE or EF and higher characters with F0 to F4. Adding
  // 0x10 lifts the first group to FE and FF, above the second. So U+1F600 (F0...) comes before
  // U+FF01 (EF..., ranked FF), as its surrogates do in UTF-16. The unsigned parameter keeps bytes
  // above 7F from counting as negative.
  const auto rank = [](unsigned char byte) {
    return byte == 0xEE || byte == 0xEF ? byte + 0x10 : int{byte};
  };
  return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(),
                                      [&](char x, char y) { return rank(x) < rank(y); });
}
}  // namespace

void KestromService::Serverinfo(Callback callback) {
  AskForData("/api/Config/Serverinfo", Json::object(),
             [callback](int code, const std::string& text) {
               if (callback)
                 callback(code, code == 1 ? JsonNode::Parse(text)["timestamp"].Text() : text);
             });
}

void KestromService::Login(const UserGraph& who, Callback callback) {
  const Json request = {{"markid", who.userID},
                        {"type", who.platform},
                        {"name", who.nickName},
                        {"icon", who.imageUrl}};
  // "data" comes in the clear here, hence PostJson and not AskForData.
  PostJson("/api/User/Login", request, [callback, who](int code, const std::string& text) {
    if (code == 1) {
      const JsonNode data = JsonNode::Parse(text)["data"];
      const std::string token = data["tokenid"].Text(), id = data["userid"].Text();
      // Both ids or nothing: a reply that lacks one answers 2 and leaves the earlier login as it
      // was.
      if (token.empty() || id.empty()) {
        if (callback) callback(2, "其他");
        return;
      }
      // Stored before the callback runs, so it can already send requests of this user.
      tokenid = token;
      userid = id;
      user = who;
    }
    if (callback) callback(code, code == 1 ? userid : text);
  });
}

void KestromService::GetAnoncementRps(const std::string& channel, const std::string& version,
                                      const std::string& language, Callback callback) {
  AskForData("/api/Anoncement/GameAnoncementsWithChannel",
             {{"channel", channel}, {"version", version}, {"language", language}},
             std::move(callback));
}

void KestromService::GetActivityRps(const std::string& channel, const std::string& language,
                                    Callback callback) {
  Debug(kKestrom,
        "<color=green>===============GetActivityRps language:{}===================</color>",
        language);
  AskForData("/api/Activity/GetActivitiesWithChannel",
             {{"channel", channel}, {"language", language}}, std::move(callback));
}

void KestromService::SverConfig(Callback callback) {
  AskForData("/api/Config/Sync", {{"appVer", "0"}, {"lastVer", 0}}, std::move(callback));
}

void KestromService::RedemptionCode(const std::string& code, Callback callback) {
  AskForData("/api/Dedeem/Consume", {{"redeemcode", code}}, std::move(callback));
}

// ------------------------------------------------------------------------ further operations
void KestromService::GetAppVersion(const std::string&, Callback callback) {
  PostJson("/api/Channelpay/GetAppVersion", {{"channel", 0}},
           [callback](int code, const std::string& text) {
             if (!callback) return;
             const JsonNode reply = JsonNode::Parse(text);
             const std::string said = reply["code"].Text();
             if (code != 1) return callback(2, "");
             // CheckError lets 2000, 2100 and 2200 pass as well, but here only 200 counts: a 2000
             // comes back as 2 with its number as the text.
             said == "200" ? callback(1, reply["data"].Dump()) : callback(2, said);
           });
}

void KestromService::GetGameServerVersion(int channel, Callback callback) {
  PostJson("/api/Channelpay/GetAppVersion", {{"channel", channel}},
           [callback](int code, const std::string& text) {
             if (callback) callback(code, code == 1 ? JsonNode::Parse(text)["data"].Dump() : text);
           });
}

void KestromService::ObtainItemByCode(const std::string& channel, const std::string& code,
                                      Callback callback) {
  // Differs from RedemptionCode in the path and in naming the channel; the code goes out under the
  // same member.
  AskForData("/api/Redeem/Consume", {{"channel", channel}, {"redeemcode", code}},
             std::move(callback));
}

void KestromService::UCLoginVertify(
    const std::string& sid, std::function<void(int, const std::optional<UserGraph>&)> callback) {
  AskForData(
      "/api/User/UcAccountVerify", {{"ucSid", sid}}, [callback](int code, const std::string& text) {
        constexpr int ucAccount = 11;
        const JsonNode reply = JsonNode::Parse(text);
        const std::string state = reply["state"]["code"].Text();
        // Two layers have to agree: the reply must be a success, and the state inside the
        // deciphered data must be "1".
        const bool isKnown = code == 1 && state == "1";
        if (!isKnown) Warn(kKestrom, "UC登录失败:statecode = {}", state);
        if (!callback) return;
        if (!isKnown) return callback(2, std::nullopt);
        // Nobody is logged in by this: userid and tokenid stay as they are. The record has only
        // the id and the platform, and can be given to Login.
        callback(1, UserGraph{.userID = reply["data"]["accountId"].Text(), .platform = ucAccount});
      });
}

void KestromService::CommitArchive(const std::string& archive, int64_t version, Callback callback) {
  Debug(kKestrom, "CommitArchive_version = {}", version);
  PostJson(
      "/api/User/Sync", OfUser({{"archive", archive}, {"archiveVersion", version}}),
      [callback](int code, const std::string& text) {
        if (code != 1) {
          if (callback) callback(code, text);
          return;
        }
        // This answer is enciphered for the user, so AskForData with its game key would not do.
        // The key is made when the reply comes, from the tokenid of that moment, so the login must
        // still be the one that sent the request.
        const JsonNode data =
            JsonNode::Parse(DecryptDES(JsonNode::Parse(text)["data"].Text(), GetDescryptKey()));
        // Set before the callback, so that a save started from there counts on from the right
        // version.
        GameServerArchiveversion = static_cast<int32_t>(data["Archiveversion"].Integer());
        if (callback) callback(1, data["Archive"].Text());
      },
      kPatience);
}

void KestromService::SaveToCloud(const std::string& data, Callback callback) {
  // With no version known, -1 + 1 makes this version 0 with an empty archive, the very request of
  // LoadFromCloud: the data stays here and the reply brings the version. Once 7 is known, the data
  // goes out as 8.
  CommitArchive(GameServerArchiveversion == -1 ? "" : data, GameServerArchiveversion + 1,
                std::move(callback));
}
void KestromService::LoadFromCloud(Callback callback) { CommitArchive("", 0, std::move(callback)); }

void KestromService::UploadScore(const std::string& board, int score, const std::string& info,
                                 std::function<void(bool)> callback) {
  PostJson(
      "/api/User/UploadScore", OfUser({{"rankingid", board}, {"score", score}, {"info", info}}),
      [callback](int code, const std::string&) {
        if (callback) callback(code == 1);
      },
      kPatience);
}

void KestromService::GetUserRank(const std::string& board,
                                 std::function<void(const std::optional<KestromScore>&)> callback) {
  PostJson(
      "/api/User/GetUserRank", OfUser({{"rankingid", board}}),
      [callback, board](int code, const std::string& text) {
        if (!callback) return;
        // "data" is a string that holds JSON itself, hence the two parsings. After a failure the
        // text is only a message, and the next line discards what came of it.
        const JsonNode data = JsonNode::Parse(JsonNode::Parse(text)["data"].Text());
        if (code != 1 || !data.IsObject()) return callback(std::nullopt);
        callback(KestromScore{.leaderboardID = board,
                              .userID = userid,
                              .value = data["score"].Integer(),
                              .rank = static_cast<int32_t>(data["rank"].Integer())});
      },
      kPatience);
}

void KestromService::Feedback(const std::string& message, const std::string& contact,
                              const std::string& saveData, const std::string& version,
                              const std::string& device, const std::string& country,
                              Callback callback) {
  AskForData("/api/Feedback/Submit",
             {{"msg", message},
              {"contact", contact},
              {"documentinfo", saveData},
              {"appVer", version},
              {"device", device},
              {"countryCode", country}},
             [callback](int code, const std::string& text) {
               if (callback)
                 callback(code, code == 1 ? JsonNode::Parse(text)["code"].Text() : text);
             });
}

void KestromService::SubmitIDFA(const std::string& advertisingId, int hasBought) {
  // Nobody waits for the answer: reply or error message, it only goes to the log.
  PostJson("/api/Idfa/Submit", {{"idfa", advertisingId}, {"ispurchase", hasBought}},
           [](int, const std::string& text) { Debug(kKestrom, "SubmitIDFA:{}", text); });
}

void KestromService::SubmitIMEI(const std::string& deviceId, const std::string& advertisingId,
                                int hasBought) {
  PostJson("/api/Imei/Submit",
           {{"imei", deviceId}, {"oaid", advertisingId}, {"ispurchase", hasBought}},
           [](int, const std::string& text) { Debug(kKestrom, "SubmitIMEI:{}", text); });
}

std::optional<std::string> KestromService::GetLeaderboardLink(const std::string& board) {
  // The link names the player, so there is none before a login.
  if (userid.empty()) return std::nullopt;
  return fmt::format("{}/ranking/index?gameid={}&userid={}&rankid={}",
                     Build::Text("publisherAddressCH"), SdkHolder::KSGameId, userid, board);
}

// ------------------------------------------------------------------------- signature and cipher
std::string KestromService::EncrpytParam(std::vector<std::string> values) {
  // Sorting makes the order in which the members were set irrelevant to the hash.
  std::sort(values.begin(), values.end(), IsBefore);
  return MD5Hash(fmt::format("{}", fmt::join(values, "&")));
}

std::string KestromService::MD5Hash(std::string_view text) {
  std::string hash = ToHex(Md5(text));
  for (char& c : hash) c = static_cast<char>(std::toupper(c));
  return hash;
}

std::string KestromService::GetDescryptKey() {
  // A copy, since tokenid is sent with its dashes. Four characters of each make the eight that DES
  // needs: the token "ab-12-cd" and a game key beginning "WXYZ" give "ab12WXYZ". Before a login
  // only the half from the game key is there.
  std::string token = tokenid;
  std::erase(token, '-');
  return token.substr(0, 4) + SdkHolder::KSGameKey.substr(0, 4);
}

std::string KestromService::DecryptDES(const std::string& text, const std::string& key) {
  const auto bytes = FromBase64(text);
  // Text that is not Base64 skips the deciphering and fails in the same way as a wrong key: an
  // entry in the log, and the input as the result.
  const auto plain = bytes ? DecryptDes(*bytes, key, Build::Text("publisherVector")) : std::nullopt;
  if (!plain) Error(kKestrom, "DES解密字符串错误 : the text is damaged or of another key");
  return plain.value_or(text);
}
