// The client of the partner who hands out gifts: signed requests; answers 1 with the whole reply, 2
// with what went wrong. He is told of each day's first login too.
#pragma once
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <utility>
#include <vector>

#include "game/services/SdkHelper.h"

struct DovkaServiceLocal {
  using Extra = std::vector<std::pair<std::string, std::string>>;  // sent in this order

  static void SetAccountId(const std::string& accountId);

  static void GetLoginUrl(SdkCallback callback);   // "data": the page to sign in on
  static void GetLoginPath(SdkCallback callback);  // "data": its path, to be signed
  static void QueryGiftCode(const std::string& giftId, SdkCallback callback);  // "giftStatus"
  static void ConsumeGift(const std::string& giftId, SdkCallback callback);
  static void Login(const std::string& deviceId, const Extra& extraData, SdkCallback callback);
  static void UpGrade(const std::string& roleLevel, const Extra& extraData, SdkCallback callback);
  static void TrackAction(const std::string& sensorsAnalyticEventName, const std::string& pageName,
                          const std::string& buttonName, SdkCallback callback);
  // The page to sign in on, for this player and this window.
  static std::string SignInUrl(const std::string& baseUrl, const std::string& uri, int width,
                               int height, const std::string& os);

 private:
  static void ActionReport(const nlohmann::ordered_json& notifyData,
                           const std::string& callbackNotifyType, SdkCallback callback);
};

struct WebViewv {
  static void OpenHtml(const std::string& url);  // in the browser
};
