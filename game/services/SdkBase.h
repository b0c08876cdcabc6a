// What both variants of the platform facade share: their records, and the server's flags as their
// own.
#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/object/Component.h"
#include "game/services/SdkHelper.h"

using SdkLabels = std::map<std::string, std::string>;

enum class SdkLeaderboard : int32_t {
  None,
  BestScore,
  BossScore,
  Stage1,
  Stage2,
  Stage3,
  Stage4,
  Stage5,
  Stage6,
  Infinite_Mode,
  GuardMode,
  GuardMode2,
  GuardMode3
};

struct FbUserdata {  // a linked account
  std::optional<std::string> nickname, email, picURL, language, country;
  FIELDS(nickname, email, picURL, language, country)
};

class SdkBase : public Component, public SdkHelper {};
