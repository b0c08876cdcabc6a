// The platform facade: every call that leaves the game passes here. Analytics, ads, purchases,
// cloud save, login, leaderboards, and what edition and channel this build is. Answers come on a
// later frame through a callback with a code and a text. The build setting "standAloneServices"
// lets SdkEditor answer.
#pragma once
#include <vector>

#include "engine/platform/Build.h"
#include "engine/platform/Web.h"
#include "game/services/SdkBase.h"
#include "game/services/SdkEventName.h"

class SdkHolder : public SdkBase {
 public:
  static inline std::string KSGameId = Build::Text("publisherGameId");
  static inline std::string KSGameKey = Build::Text("publisherGameKey");  // a secret: never logged
  static inline bool IsSaving = false;  // then SaveToCloud does nothing

  static void Init();

  // Analytics
  static void LogEvent(SdkEventName event, const SdkLabels& labels = {});
  static void LogEvent(const std::string& event, const SdkLabels& labels = {});
  static void EventAna(const std::string& event);
  static void StartLevel(const std::string& level);
  static void OutLevel(const std::string& level, bool success);
  static void Pay(int code, const std::string& product, const std::string& message, int count);

  // Rewarded ads. 1: watched; at once for those who own no-ads.
  static void ClickAd(const std::string& placement, SdkCallback callback);
  static void ForgetAd();  // he was told that it failed: a late answer would pay for something else
  static bool HasNoAdReward(bool set = false);  // true once and for ever when set
  static bool IsHaveAdFill();
  bool ShowAdButton(int score);  // an ad is ready and the rolling chance wants it

  // Purchases. While the store has not answered, asking again only changes who will hear it.
  static void BuyProductId(const std::string& product, const std::string& activity,
                           SdkCallback callback);
  static void BuyProductId(const std::string& product, SdkCallback callback);
  static void BuyProductIdActivity(const std::string& product, const std::string& activity,
                                   float price, SdkCallback callback);
  static void CountSpending(float price);  // when the goods arrive
  static void PayNotSend();                // in the menu: what was paid for and never arrived
  // What this account bought before: "UTC seconds|price" by order.
  static void PurchaseReturn(Callback<const SdkLabels&> callback);

  // Cloud and account
  static void SaveToCloud(SdkCallback callback);
  // After purchases and the like. Outside China not before this run has read the cloud.
  static void Upload();
  // Whenever he may stop here. It looks first: a copy that this game did not grow out of stays.
  static void SendNews();
  static void SendNewsAndWait();  // at the very end, for less than a second
  static void LoadFromCloud(SdkCallback callback);
  static void FbLogin(SdkCallback callback);
  static std::optional<FbUserdata> GetFbUserdata();
  // At the publisher's service: the account's id.
  static void ALogin(int platform, SdkCallback callback);
  static void SetLogoutCallback(SdkCallback callback);
  static void SetRoleData(const std::string&, const std::string&) {}

  // Leaderboards
  static std::string GetStrBySdkrank(SdkLeaderboard board);
  static void PostScore(int score, SdkLeaderboard board);
  static void ShowLeaderboard(SdkLeaderboard board);
  static void CloseLeaderboard();

  // This build and this machine
  static bool IsChiese();  // the Chinese edition
  static bool IsChannel();
  static bool ChannelExitGame() { return false; }  // the game asks by itself before it quits
  static bool IsOpenGM();                          // the developer panel
  static int GetUserAgeState();                    // 3: not of age
  static bool IsUseGreenBlood();
  static bool IsOpenTime();
  static std::string GetChineseChannel();
  static std::string GetVersionCode();
  static std::string GetVersionStr();
  static std::string GetCountryCode();
  static bool IsNetValid();
  static std::string GetSavedAFID();

  // The program
  static void ExitGame();
  static void RestartApp();
  static void AssessApp();  // the store page
  static void IsOldUser();  // tells that progress was put back; the game ends with it
  // 1 or 3: it may be played. Else the text tells of the update: {"versionCode", "linkurl",
  // "msg"}.
  static void CheckGamerVersion(SdkCallback callback);
  // Only over https, and only what the owner of "updateKey" has signed as this very version: the
  // signature lies beside it. Answers its path; empty: it failed.
  static void DownloadFileAndSave(
      const std::string& address, int64_t version, const std::string& folder,
      Callback<const std::string& /*total*/, uint64_t /*now*/, float /*part*/> progress,
      Callback<const std::string&, WebReply::Fault> done);
  static void InstallAPK(const std::string& path);  // left to the player: nothing is run
  static std::string ShowLog(const std::string& text);
};
