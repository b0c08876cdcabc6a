// The publisher's account, cloud slot, ads and analytics: turns calls of the platform facade into
// calls of the outside services, and their named messages into callbacks. Nobody else calls it.
#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "engine/platform/OutsideServices.h"

struct BrantleSDK {
  using Callback = std::function<void(int code, const std::string& text)>;
  using Labels = std::map<std::string, std::string>;

  static void Init();  // logs in; once a day that is reported
  static void GameLogin(Callback callback);
  static void SaveToCloud(const std::string& data, Callback callback);
  static void LoadFromCloud(Callback callback);

  static bool IsAdReady();
  static void OpenAd(const std::string& placement, Callback callback);
  static void ForgetAd();  // nobody waits for its end any more

  static void LogEvent(const std::string& event, const Labels& labels);
  static void StartLevel(const std::string& level);
  static void OutLevel(const std::string& level, bool success);

  static void PostScore(int score, const std::string& board);
  static void ShowLeaderboard(const std::string& board);
  static void FbLogin(Callback callback);

  static inline std::string userId, email;
  static inline std::string PlayerData;  // the last login's whole reply; empty until one succeeded
  static inline const std::string SaveName64 = "GameSave_1";

  static void Reset();  // as at the start of the program
};
