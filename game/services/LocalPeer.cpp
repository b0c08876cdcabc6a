#include "game/services/LocalPeer.h"

#include <string>

#include "engine/platform/Build.h"
#include "engine/platform/Ciphers.h"
#include "engine/platform/Files.h"
#include "engine/platform/WallClock.h"
#include "engine/platform/Web.h"
#include "game/foundation/facade/SdkHolder.h"

namespace {
using Replies = std::map<std::string, std::string>;

// The data of each answer: from content/Service, by the last part of the path asked for.
std::string DataFor(const std::string& address, const Replies& instead) {
  const std::string name = address.substr(address.rfind('/') + 1);
  if (instead.contains(name)) return instead.at(name);
  if (name == "Serverinfo") return "{\"timestamp\":" + std::to_string(UtcSeconds()) + "}";
  return ReadFile(ContentPath("Service/" + name + ".json")).value_or("");
}

WebReply Answer(const WebRequest& request, const Replies& instead) {
  const std::string data = DataFor(request.address, instead);
  if (data.empty()) return {404, "HTTP 404", ""};
  if (request.address.ends_with("/Login")) return {200, "", "{\"code\":200,\"data\":" + data + "}"};
  const auto enciphered =
      EncryptDes(data, SdkHolder::KSGameKey.substr(0, 8), Build::Text("publisherVector"));
  return {200, "", "{\"code\":200,\"data\":\"" + ToBase64(enciphered.value_or("")) + "\"}"};
}
}  // namespace

void UseLocalPeer(Replies instead) {
  UseWebPeer([instead = std::move(instead)](const WebRequest& request) {
    return Answer(request, instead);
  });
}
