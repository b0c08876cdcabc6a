// Monster texts that the start scene reads ahead, and the replies of the publisher's game service
// as records.
#pragma once
#include <optional>
#include <string>

#include "engine/object/Containers.h"
#include "game/services/KestromRecords.h"

struct StaticHelper {
  static inline Map<std::string, std::string> DicMonsterAssetData;  // "Monster_1" and its bytes
  static void DicMonsterAddAssetBytesNotContains(const std::string& name, std::string bytes);
  static std::optional<std::string> GetDicMonsterAssetBytesByPrefabName(const std::string& name);

  static void DebugInfoGreen(const std::string& text);

  // None for a failed reply, an empty list, or a text that is no such list.
  static std::optional<AnoncementRps> UnSerialAnoncement(int code, const std::string& msg);
  static std::optional<KestromActivitiesRes> UnSerialKestromActivities(int code,
                                                                       const std::string& msg);
};
