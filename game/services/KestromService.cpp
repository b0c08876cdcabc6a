#include "game/services/KestromService.h"

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>

#include "engine/content/Json.h"
#include "engine/platform/Answers.h"
#include "engine/platform/Build.h"
#include "engine/platform/Ciphers.h"
#include "engine/platform/Log.h"
#include "engine/platform/Web.h"
#include "engine/time/Chance.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/foundation/facade/SdkTools.h"

namespace {
using Json = nlohmann::ordered_json;  // members are sent in the order in which they were set
using ServiceAnswer = KestromService::Callback;

constexpr const char* kKestrom = "KestromService";

std::string KeyPrefix() { return SdkHolder::KSGameKey.substr(0, 8); }

std::string TextOf(const Json& value) {
  return value.is_null() ? "" : value.is_string() ? value.get<std::string>() : value.dump();
}

std::string Signature(const Json& request) {
  std::vector<std::string> values;
  for (const Json& value : request) values.push_back(TextOf(value));
  values.push_back(SdkHolder::KSGameKey);
  return KestromService::EncrpytParam(std::move(values));
}

// What is wrong with an answer; empty when nothing is.
std::string CheckError(const WebReply& reply) {
  int code = -1;
  std::string message = reply.error;
  if (message.empty()) {
    const JsonNode said = JsonNode::Parse(reply.body)["code"];
    code = static_cast<int>(said.Integer());
    static const std::map<int, const char*> messages = {{200, ""},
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
    const auto known = messages.find(code);
    message = known != messages.end() ? known->second : "其他";
  }
  if (!message.empty()) Warn(kKestrom, "CheckErrcode : code = {0}, Msg = {1}", code, message);
  return message;
}

// Answers 1 with the whole reply, or 2 with what went wrong.
void PostJson(const std::string& path, Json request, ServiceAnswer callback) {
  if (SdkHolder::KSGameId.empty() || SdkHolder::KSGameKey.size() < 8) {
    Error(kKestrom, "no game id or key is set: {} was not asked", path);
    AnswerLater([callback] { callback(2, "其他"); });
    return;
  }
  request["nonce"] = std::to_string(Chance::Int(0, 100'000'000));
  request["timestamp"] = Sdk::TimeTool::GetSecTime();
  request["gameid"] = SdkHolder::KSGameId;
  Json shown = request;
  shown.erase("token");
  Debug(kKestrom, "PostJson:Url={},data={}", path,
        shown.dump(-1, ' ', false, Json::error_handler_t::replace));
  request["sign"] = Signature(request);

  WebRequest post{
      .address =
          Build::Text(SdkHolder::IsChiese() ? "publisherAddressCH" : "publisherAddress") + path,
      .post = true,
      .body = request.dump(-1, ' ', false, Json::error_handler_t::replace),  // as it was typed
      .headers = {"Content-Type: application/json;charset=utf-8", "av: " + Build::Text("version")},
      .timeLimit = 0};
  Send(std::move(post), [callback](const WebReply& reply) {
    const std::string wrong = CheckError(reply);
    wrong.empty() ? callback(1, reply.body) : callback(2, wrong);
  });
}

// As PostJson, but answers with the deciphered "data" alone.
void AskForData(const std::string& path, Json request, ServiceAnswer callback) {
  PostJson(path, std::move(request), [callback](int code, const std::string& text) {
    if (!callback) return;
    if (code != 1) return callback(2, text);
    callback(1, KestromService::DecryptDES(JsonNode::Parse(text)["data"].Text(), KeyPrefix()));
  });
}

// Orders texts as if they were UTF-16: characters above U+FFFF come before U+E000 to U+FFFF.
bool IsBefore(const std::string& a, const std::string& b) {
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

void KestromService::Login(const UserGraph& user, Callback callback) {
  const Json request = {{"markid", user.userID},
                        {"type", user.platform},
                        {"name", user.nickName},
                        {"icon", user.imageUrl}};
  PostJson("/api/User/Login", request, [callback](int code, const std::string& text) {
    if (code == 1) {
      const JsonNode data = JsonNode::Parse(text)["data"];
      tokenid = data["tokenid"].Text();
      userid = data["userid"].Text();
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

std::string KestromService::EncrpytParam(std::vector<std::string> values) {
  std::sort(values.begin(), values.end(), IsBefore);
  return MD5Hash(fmt::format("{}", fmt::join(values, "&")));
}

std::string KestromService::MD5Hash(std::string_view text) {
  std::string hash = ToHex(Md5(text));
  for (char& c : hash) c = static_cast<char>(std::toupper(c));
  return hash;
}

std::string KestromService::DecryptDES(const std::string& text, const std::string& key) {
  const auto bytes = FromBase64(text);
  const auto plain = bytes ? DecryptDes(*bytes, key, Build::Text("publisherVector")) : std::nullopt;
  if (!plain) Error(kKestrom, "DES解密字符串错误 : the text is damaged or of another key");
  return plain.value_or(text);
}
