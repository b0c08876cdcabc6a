#include "game/services/SdkTag.h"

#include "engine/platform/Log.h"
#include "engine/platform/ParseNumber.h"
#include "game/services/SdkTools.h"

using Sdk::SaveData;
using Sdk::TimeTool;

namespace {
template <class Number>
Number Stored(std::string_view key) {  // 0 when absent or no number
  return ParseNumber<Number>(SaveData::Load(key)).value_or(0);
}

int32_t Raise(int32_t& counter, std::string_view key) {
  SaveData::Save(key, ++counter);
  return counter;
}

void BeginDay(int64_t today) {
  SdkTag::TodayLaunching();
  SdkTag::todayTag = today;
  SdkTag::perAdSuc = SdkTag::perPaySuc = 0;
  SaveData::Save("TodayTag", today);
  SaveData::Save("PerAdSuc", 0);
  SaveData::Save("PerPaySuc", 0);
}
}  // namespace

void SdkTag::Init() {
  allAdSuc = Stored<int32_t>("AllAdSuc");
  allPaySuc = Stored<int32_t>("AllPaySuc");
  allClickAd = Stored<int32_t>("AllClickAd");
  todayLaunching = Stored<int32_t>("TodayLaunching");
  GetInstallTime();
  todayTag = Stored<int64_t>("TodayTag");
  const int64_t today = TimeTool::GetDayTime();
  Debug("SdkTag", " today is {0} , todaytag is {1} , dif is {2}", today, todayTag,
        today - todayTag);
  if (today != todayTag) return BeginDay(today);
  perAdSuc = Stored<int32_t>("PerAdSuc");
  perPaySuc = Stored<int32_t>("PerPaySuc");
}

int32_t SdkTag::AllAdSuc() { return Raise(allAdSuc, "AllAdSuc"); }
int32_t SdkTag::AllPaySuc() { return Raise(allPaySuc, "AllPaySuc"); }
int32_t SdkTag::AllClickAd() { return Raise(allClickAd, "AllClickAd"); }
int32_t SdkTag::PerAdSuc() { return Raise(perAdSuc, "PerAdSuc"); }
int32_t SdkTag::PerPaySuc() { return Raise(perPaySuc, "PerPaySuc"); }
int32_t SdkTag::TodayLaunching() { return Raise(todayLaunching, "TodayLaunching"); }

int64_t SdkTag::GetInstallTime() {
  if (!SaveData::Has("InstallTime")) SaveData::Save("InstallTime", TimeTool::GetTsTime());
  return Stored<int64_t>("InstallTime");
}

int32_t SdkTag::TimeDiffDayInstall() {
  return TimeTool::Timediff(TimeTool::GetSecTime(), GetInstallTime() / 1000);
}
