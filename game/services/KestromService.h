// The client of the publisher's game service: signed JSON requests, enciphered answers. The rest of
// the game reaches it through the platform facade. Answers: 1 with the result, 2 with a message.
#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/services/KestromRecords.h"

struct KestromScore {  // a player's place on a board
  std::string leaderboardID, userID;
  int64_t value = 0;
  int32_t rank = 0;
};

struct KestromService {
  using Callback = std::function<void(int code, const std::string& text)>;

  static void Serverinfo(Callback callback);  // the server's time, Unix seconds as text
  static void Login(const UserGraph& who, Callback callback);
  static void GetAnoncementRps(const std::string& channel, const std::string& version,
                               const std::string& language, Callback callback);
  static void GetActivityRps(const std::string& channel, const std::string& language,
                             Callback callback);
  static void SverConfig(Callback callback);
  static void RedemptionCode(const std::string& code, Callback callback);

  // What the service offers beyond that. "archive" is a profile kept by the service itself.
  static void GetAppVersion(const std::string& channel, Callback callback);
  static void GetGameServerVersion(int channel, Callback callback);
  static void ObtainItemByCode(const std::string& channel, const std::string& code,
                               Callback callback);
  static void UCLoginVertify(
      const std::string& sid,
      std::function<void(int code, const std::optional<UserGraph>&)> callback);
  static void CommitArchive(const std::string& archive, int64_t version, Callback callback);
  static void SaveToCloud(const std::string& data, Callback callback);
  static void LoadFromCloud(Callback callback);
  static void UploadScore(const std::string& board, int score, const std::string& info,
                          std::function<void(bool)> callback);
  static void GetUserRank(const std::string& board,
                          std::function<void(const std::optional<KestromScore>&)> callback);
  static void Feedback(const std::string& message, const std::string& contact,
                       const std::string& saveData, const std::string& version,
                       const std::string& device, const std::string& country, Callback callback);
  static void SubmitIDFA(const std::string& advertisingId, int hasBought);
  static void SubmitIMEI(const std::string& deviceId, const std::string& advertisingId,
                         int hasBought);
  static std::optional<std::string> GetLeaderboardLink(const std::string& board);  // a web page

  static inline std::string userid, tokenid;            // of the last login
  static inline UserGraph user;                         // who did; he may have to do so again
  static inline int32_t GameServerArchiveversion = -1;  // until an archive came

  // Sorted, joined with "&", hashed.
  static std::string EncrpytParam(std::vector<std::string> values);
  static std::string MD5Hash(std::string_view text);  // upper case
  static std::string GetDescryptKey();                // of answers that only this user may read
  // Damaged text comes back as it is.
  static std::string DecryptDES(const std::string& text, const std::string& key);
};
