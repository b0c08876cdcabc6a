// The publisher's login and the cloud of a build that is online, in this process. Whoever asks for
// a slot needs the token of his login.
#pragma once
#include <functional>
#include <map>
#include <set>
#include <string>

#include "engine/content/Json.h"
#include "engine/platform/Build.h"
#include "engine/platform/Web.h"

struct CloudServer {
  std::string account;  // who logs in; empty: each device as itself
  bool answers = true;
  bool accepts = true;                                 // any login
  std::map<std::string, std::string> slots;            // what lies there, by name
  std::map<std::string, std::set<std::string>> users;  // who wrote or got it
  std::map<std::string, std::string> tokens;           // whose it is
  int refused = 0;
  std::function<void(const std::string& user, const std::string& copy)> whenSaved;

  CloudServer() {
    Build::Set("online", true);
    Build::Set("cloudAddress", "https://cloud.example.com");
    UseWebPeer([this](const WebRequest& request) { return Answer(request); });
  }

 private:
  WebReply Answer(const WebRequest& request) {
    const std::string name = request.address.substr(request.address.rfind('/') + 1);
    if (!answers) return {0, "no answer", ""};
    if (name == "Login") return LogIn(JsonNode::Parse(request.body)["markid"].Text());
    if (!request.address.starts_with(Build::Text("cloudAddress"))) return {404, "HTTP 404", ""};
    const auto user = tokens.find(request.headers[0]);
    if (!accepts || user == tokens.end()) return refused++, WebReply{401, "HTTP 401", ""};
    if (request.post || slots.contains(name)) users[name].insert(user->second);
    if (request.post && whenSaved) whenSaved(user->second, request.body);
    if (request.post) return slots[name] = request.body, WebReply{200, "", ""};
    return slots.contains(name) ? WebReply{200, "", slots[name]} : WebReply{404, "HTTP 404", ""};
  }
  WebReply LogIn(const std::string& device) {
    const std::string user = account.empty() ? device : account;
    const std::string token = std::to_string(tokens.size());
    tokens["Authorization: Bearer " + token] = user;
    return {200, "",
            R"({"code":200,"data":{"tokenid":")" + token + R"(","userid":")" + user + "\"}}"};
  }
};
