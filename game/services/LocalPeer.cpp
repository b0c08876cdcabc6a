/*
 * Answers web requests from files once UseLocalPeer has put it in place of the network. DataFor
 * finds the data by the name in the address and adjusts some of it to the clock, the version or
 * the code asked for; Answer then wraps it, in the clear or enciphered with the key prefix and
 * vector that AskForData deciphers with.
 */
#include "game/services/LocalPeer.h"

#include <fmt/format.h>

#include <cctype>
#include <string>

#include "engine/content/Json.h"
#include "engine/platform/Build.h"
#include "engine/platform/Ciphers.h"
#include "engine/platform/Files.h"
#include "engine/platform/ParseJson.h"
#include "engine/platform/WallClock.h"
#include "engine/platform/Web.h"
#include "game/services/SdkHolder.h"

namespace {
using Replies = std::map<std::string, std::string>;

// An offer runs for its "days" and then begins anew, under an id of its own. The Chinese edition
// pays in yuan.
std::string RunningNow(const std::string& offers) {
  auto all = ParseJson(offers);
  for (auto& offer : all) {
    // "days" must not be 0. With 7 days, at 1700000000, the length is 604800 and the round 2810:
    // from 1699488000 to 1700092800.
    const int64_t length = offer["days"].get<int64_t>() * 86400, round = UtcSeconds() / length;
    offer["activityid"] = fmt::format("{}-{}", offer["activityid"].get<std::string>(), round);
    offer["starttime"] = round * length;
    offer["endtime"] = (round + 1) * length;
    // Its members replace those of the same name, so this has to come before "yuan" is erased.
    if (SdkHolder::IsChiese()) offer.update(offer["yuan"]);
    offer.erase("days");
    offer.erase("yuan");
  }
  return all.dump();
}

// Whatever the version is, "{version}:true" switches something on in this build.
std::string ForThisVersion(std::string flags) {
  constexpr std::string_view any = "{version}";
  // Each search starts at the front again, so the version itself must not contain the placeholder.
  for (size_t at; (at = flags.find(any)) != flags.npos;)
    flags.replace(at, any.size(), Build::Text("version"));
  return flags;
}

// What a gift code is worth; unknown ones have the status 2.
std::string CodeAnswer(const std::string& codes, const std::string& request) {
  std::string code = JsonNode::Parse(request)["redeemcode"].Text();
  // The keys in the file have to be lower case to be found.
  for (char& c : code) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  const JsonNode answer = JsonNode::Parse(codes)[code];
  return answer ? answer.Dump() : R"({"Type":0,"Status":2,"Goodsinfo":""})";
}

std::string ReadData(const std::string& name) {
  const std::string file = name + ".json";
  // A file the tests lack is taken from content/Service; if that fails too, the result is empty.
  if (!answersOfTests.empty())
    if (auto data = ReadFile(answersOfTests / file)) return *data;
  return ReadFile(ContentPath("Service") / file).value_or("");
}

bool IsForPartner(const WebRequest& request) {
  return request.address.find("/api/external/") != std::string::npos;
}

// The data of each answer: from content/Service, by the last part of the path asked for.
std::string DataFor(const WebRequest& request, const Replies& instead) {
  // The query goes first, as it may contain a slash of its own.
  const std::string path = request.address.substr(0, request.address.find('?'));
  const std::string name = path.substr(path.rfind('/') + 1);
  // Comes before all else, and is handed on unadjusted.
  if (instead.contains(name)) return instead.at(name);
  if (IsForPartner(request)) return JsonNode::Parse(ReadData("Partner"))[name].Dump();
  if (name == "Serverinfo") return "{\"timestamp\":" + std::to_string(UtcSeconds()) + "}";
  const std::string data = ReadData(name);
  if (name == "Consume") return CodeAnswer(data, request.body);
  if (name == "Sync") return ForThisVersion(data);
  return name == "GetActivitiesWithChannel" ? RunningNow(data) : data;
}

WebReply Answer(const WebRequest& request, const Replies& instead) {
  const std::string data = DataFor(request, instead);
  // The error text makes CheckError treat this like a missing network.
  if (data.empty()) return {404, "HTTP 404", ""};
  // Pasted in as it is, so the data must be valid JSON.
  if (IsForPartner(request) || request.address.ends_with("/Login") ||
      request.address.ends_with("/GetAppVersion"))
    return {200, "", "{\"code\":200,\"data\":" + data + "}"};
  const auto enciphered =
      EncryptDes(data, SdkHolder::KSGameKey.substr(0, 8), Build::Text("publisherVector"));
  // Base64 needs no escaping between the quotes.
  return {200, "", "{\"code\":200,\"data\":\"" + ToBase64(enciphered.value_or("")) + "\"}"};
}
}  // namespace

void UseLocalPeer(Replies instead) {
  UseWebPeer([instead = std::move(instead)](const WebRequest& request) {
    return Answer(request, instead);
  });
}
