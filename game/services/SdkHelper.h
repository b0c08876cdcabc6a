// Features that the publisher's server switches on and off, and the rule for when a bonus for
// watching an ad is offered. Asked once a run, on first use; until the answer comes every flag is
// off.
#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "engine/object/Callback.h"

// How every answer from outside comes back, on a later frame: 1 success, 2 failure.
// Rewarded ads also know 3: no ad was ready. Whoever asks names itself: {this, &Shop::TakeAnswer}.
using SdkCallback = Callback<int, const std::string&>;

struct SdkHelper {
  static bool IsUseGreenBlood();
  static bool IsTowerDefenseInitStrengthAd();  // the tower's opening picks may be doubled by an ad
  static bool IsTowerDefenseScrollPropAd();
  static bool OpenChestBtn();  // one button opens all chests
  static bool GetIsSpecialholday();
  static std::string GetBBSUrl();        // the forum; opened only when it is a web address
  static bool GetIsbCashActorForFaLL();  // showcase heroes on the first maps
  static bool IsIapOn();
  static bool IsOpenTime();  // redeem codes
  static bool HellChapterBtnControl() { return true; }
  static void SetUseGreenBlood();

  // A rolling chance that grows with every offer not shown, by a table that VIP players have of
  // their own. Each call counts as an offer, also when the answer is ignored.
  static bool ShowAdButton(int score);  // the score plays no part

  static std::string GetDeviceId();
  static void GetServerTime(SdkCallback callback);  // Unix seconds as text
  static void GetAnoncementRps(const std::string& version, const std::string& language,
                               SdkCallback callback);
  static void GetActivityRps(const std::string& language, SdkCallback callback);
  static void ObtainItemByCode(const std::string& code, SdkCallback callback);
  static void MoniLogin(SdkCallback callback);  // as a test user

  // Told once, when the server's answer was read.
  static inline std::function<void()> whenConfigured;
  static void Reset();  // as at the start of the program
};
