// Who this build is to the services outside: its channel, store page and leaderboards.
#pragma once
#include <string>

#include "engine/platform/Build.h"

struct SdkId {
  static inline std::string Channel = Build::Text("channel");
  static inline std::string GameUrl = Build::Text("storePage");

  static inline std::string SdkLeaderboard_Stage1 = Build::Text("leaderboardStage1");
  static inline std::string SdkLeaderboard_Stage2 = Build::Text("leaderboardStage2");
  static inline std::string SdkLeaderboard_Stage3 = Build::Text("leaderboardStage3");
  static inline std::string SdkLeaderboard_Stage4 = Build::Text("leaderboardStage4");
  static inline std::string SdkLeaderboard_Stage5 = Build::Text("leaderboardStage5");
  static inline std::string SdkLeaderboard_Stage6 = Build::Text("leaderboardStage6");
  static inline std::string leaderboard_infinite_mode = Build::Text("leaderboardInfinite");
  static inline std::string leaderboard_SurvivalTeam = Build::Text("leaderboardGuard");
  static inline std::string leaderboard_SurvivalTeam2 = Build::Text("leaderboardGuardTeam");
  static inline std::string leaderboard_SurvivalTeam3 = leaderboard_SurvivalTeam2;

  // Slots for services that this build does without.
  static inline std::string GameName, AppSign, APPSFLYER_DEV_KEY, FacebookAppid, UmengAppkey,
      BuglyAppid;
};
