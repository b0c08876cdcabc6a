#include "game/services/DovkaServiceLocal.h"

#include <map>
#include <nlohmann/json.hpp>

#include "engine/content/Json.h"
#include "engine/platform/AtQuit.h"
#include "engine/platform/Build.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "engine/platform/WallClock.h"
#include "engine/platform/Web.h"
#include "game/services/AWSV4Auth.h"

namespace {
using OrderedJson = nlohmann::ordered_json;  // members are sent in the order in which they were set

constexpr const char* kDovka = "DovkaServiceLocal";
const std::string kPath = "/api/external/transfer/v1/";

std::string account;  // the publisher's; before a login this device

std::string AccountId() { return account.empty() ? Device().uniqueId : account; }
OrderedJson ThisGame() { return {{"gameId", Build::Text("partnerGameId")}}; }
OrderedJson ThisPlayer() {
  OrderedJson members = ThisGame();
  members["accountId"] = AccountId();
  return members;
}

std::string Dump(const auto& json) {
  return json.dump(-1, ' ', false, OrderedJson::error_handler_t::replace);
}

// The partner sorts the members before he checks, in the query and in the body.
nlohmann::json Sorted(const OrderedJson& members) { return members; }

AWSV4Auth Sign(const std::string& method, const std::string& path, const OrderedJson& query,
               const std::string& payload) {
  AWSV4Auth auth{.accessKeyID = Build::Text("partnerKeyId"),
                 .secretAccessKey = Build::Text("partnerKey"),
                 .regionName = "sg",
                 .serviceName = "playvane-external-game",
                 .httpMethodName = method,
                 .canonicalURI = path,
                 .queryParametes = {},
                 .payload = payload,
                 .xAmzDate = AWSV4Auth::DateOf(UtcSeconds())};
  const nlohmann::json sorted = Sorted(query);
  for (const auto& [name, value] : sorted.items())
    auth.queryParametes.emplace_back(name, value.get<std::string>());
  return auth;
}

// What is wrong with an answer; empty when nothing is.
std::string WhatIsWrong(const WebReply& reply) {
  const bool failed = !reply.IsGood();
  const auto code = failed ? -1 : JsonNode::Parse(reply.body)["code"].Integer();
  if (code == 200) return "";
  static const std::map<int64_t, const char*> known = {
      {400, "参数校验错误"}, {401, "签名验证失败"}, {500, "服务内部错误"}};
  const auto meaning = known.find(code);
  return meaning == known.end()
             ? fmt::format("code = {},\r\nmsg = {}", code, reply.error)
             : fmt::format("code = {},msg = {},{}", code, reply.body, meaning->second);
}

void Ask(WebRequest request, const std::string& path, const AWSV4Auth& auth, SdkCallback callback) {
  request.headers.push_back("Authorization: " + auth.GetAwsv4Sign());
  request.headers.push_back("x-amz-date: " + auth.xAmzDate);
  Send(std::move(request), [path, callback = std::move(callback)](const WebReply& reply) {
    const std::string wrong = WhatIsWrong(reply);
    if (!reply.error.empty())  // there is no network: no news for the log
      Debug(kDovka, "请求-{}\r\n错误-{}", path, wrong);
    else if (!wrong.empty())
      Warn(kDovka, "请求-{}\r\n错误-{}", path, wrong);
    callback(wrong.empty() ? 1 : 2, wrong.empty() ? reply.body : wrong);
  });
}

void Get(const std::string& operation, const OrderedJson& members, SdkCallback callback) {
  const std::string path = kPath + operation;
  std::string query;
  for (const auto& [name, value] : members.items())
    query += (query.empty() ? "?" : "&") + name + "=" + PercentEncoded(value.get<std::string>());
  Ask({.address = Build::Text("partnerAddress") + path + query}, path,
      Sign("GET", path, members, ""), std::move(callback));
}

void Post(const std::string& operation, const OrderedJson& members, SdkCallback callback) {
  const std::string path = kPath + operation;
  Ask({.address = Build::Text("partnerAddress") + path,
       .post = true,
       .body = Dump(members),
       .headers = {"Content-Type: application/json;charset=utf-8"}},
      path, Sign("POST", path, OrderedJson::object(), Dump(Sorted(members))), std::move(callback));
}

OrderedJson With(OrderedJson members, const DovkaServiceLocal::Extra& extra) {
  for (const auto& [name, value] : extra) members[name] = value;
  return members;
}
}  // namespace

AT_QUIT(account.clear())

void DovkaServiceLocal::SetAccountId(const std::string& accountId) { account = accountId; }

void DovkaServiceLocal::GetLoginUrl(SdkCallback callback) {
  Get("getLoginUrl", ThisGame(), std::move(callback));
}
void DovkaServiceLocal::GetLoginPath(SdkCallback callback) {
  Get("getLoginPath", ThisGame(), std::move(callback));
}
void DovkaServiceLocal::QueryGiftCode(const std::string& giftId, SdkCallback callback) {
  Get("queryGiftInfo", With(ThisPlayer(), {{"giftId", giftId}}), std::move(callback));
}

void DovkaServiceLocal::ActionReport(const OrderedJson& notifyData,
                                     const std::string& callbackNotifyType, SdkCallback callback) {
  OrderedJson members = With(
      ThisPlayer(), {{"notifyData", Dump(notifyData)}, {"callbackNotifyType", callbackNotifyType}});
  members["date"] = UtcMilliseconds();
  Post("callback/notify", members, std::move(callback));
}

void DovkaServiceLocal::ConsumeGift(const std::string& giftId, SdkCallback callback) {
  ActionReport({{"giftId", giftId}}, "GET_GIFT", std::move(callback));
}
void DovkaServiceLocal::Login(const std::string& deviceId, const Extra& extraData,
                              SdkCallback callback) {
  ActionReport(With({{"deviceId", deviceId}}, extraData), "LOGIN", std::move(callback));
}
void DovkaServiceLocal::UpGrade(const std::string& roleLevel, const Extra& extraData,
                                SdkCallback callback) {
  ActionReport(With({{"roleLevel", roleLevel}}, extraData), "UPGRADE", std::move(callback));
}

void DovkaServiceLocal::TrackAction(const std::string& sensorsAnalyticEventName,
                                    const std::string& pageName, const std::string& buttonName,
                                    SdkCallback callback) {
  const OrderedJson pressed = {{"pageName", pageName}, {"buttonName", buttonName}};
  Post("callback/buried/data",
       With(ThisPlayer(), {{"sensorsAnalyticEventName", sensorsAnalyticEventName},
                           {"notifyData", Dump(pressed)}}),
       std::move(callback));
}

std::string DovkaServiceLocal::SignInUrl(const std::string& baseUrl, const std::string& uri,
                                         int width, int height, const std::string& os) {
  const AWSV4Auth auth = Sign("GET", uri, ThisPlayer(), "");
  const std::string header = auth.GetAwsv4Sign();
  return fmt::format(
      "{}?gameId={}&accountId={}&signature={}&x-amz-date={}&width={}&height={}&os={}", baseUrl,
      Build::Text("partnerGameId"), PercentEncoded(AccountId()),
      header.substr(header.rfind('=') + 1), auth.xAmzDate, width, height, PercentEncoded(os));
}

void WebViewv::OpenHtml(const std::string& url) { OpenWebAddress(url); }
