// Raises a counter of the player's record, saves it and reports it to analytics.
#pragma once
#include <string>

#include "game/profile/PlayerDataManage.h"
#include "game/services/SdkHolder.h"

inline void Tally(int& counter, int more, SdkEventName event, const char* label) {
  counter += more;
  Player().SaveData(false);
  SdkHolder::LogEvent(event, {{label, std::to_string(counter)}});
}
