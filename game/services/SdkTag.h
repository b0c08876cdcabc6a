// How this installation has been used: when it began, days on which it was started, ads and
// payments. Kept in the stored settings, apart from the player's profile.
#pragma once
#include <cstdint>

struct SdkTag {
  static inline int32_t allAdSuc = 0, allPaySuc = 0, allClickAd = 0;  // since the installation
  static inline int32_t todayLaunching = 0;                           // days with a start
  static inline int64_t todayTag = 0;                 // the day of the last counted start
  static inline int32_t perAdSuc = 0, perPaySuc = 0;  // on that day

  static void Init();  // once at the start

  // One more, stored; each answers the new count.
  static int32_t AllAdSuc();
  static int32_t AllPaySuc();
  static int32_t AllClickAd();
  static int32_t PerAdSuc();
  static int32_t PerPaySuc();
  static int32_t TodayLaunching();

  static int32_t mTodayLaunching() { return todayLaunching; }
  static int64_t GetInstallTime();      // UTC milliseconds of the first start
  static int32_t TimeDiffDayInstall();  // whole days since then
};
