// The client of the publisher's game service: signed JSON requests, enciphered answers. The rest of
// the game reaches it through the platform facade. Answers: 1 with the result, 2 with a message.
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/services/KestromRecords.h"

struct KestromService {
  using Callback = std::function<void(int code, const std::string& text)>;

  static void Serverinfo(Callback callback);  // the server's time, Unix seconds as text
  static void Login(const UserGraph& user, Callback callback);
  static void GetAnoncementRps(const std::string& channel, const std::string& version,
                               const std::string& language, Callback callback);
  static void GetActivityRps(const std::string& channel, const std::string& language,
                             Callback callback);
  static void SverConfig(Callback callback);
  static void RedemptionCode(const std::string& code, Callback callback);

  static inline std::string userid, tokenid;  // of the last login

  // Sorted, joined with "&", hashed.
  static std::string EncrpytParam(std::vector<std::string> values);
  static std::string MD5Hash(std::string_view text);  // upper case
  // Damaged text comes back as it is.
  static std::string DecryptDES(const std::string& text, const std::string& key);
};
