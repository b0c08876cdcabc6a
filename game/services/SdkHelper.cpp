#include "game/services/SdkHelper.h"

#include <optional>

#include "engine/content/Json.h"
#include "engine/platform/AtQuit.h"
#include "engine/platform/Build.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/platform/ParseNumber.h"
#include "engine/time/Chance.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/KestromService.h"
#include "game/services/SdkFuc.h"

namespace {
using ChanceTable = std::map<int32_t, float>;  // by the number of offers since the last one shown

struct ServerFlags {
  ChanceTable adShowProbability{{1, 0.3f}, {2, 0.4f}, {3, 0.65f}, {4, 0.85f},
                                {5, 1.f},  {6, 1.f},  {7, 1.f}};
  ChanceTable adShowProbabilityVIP{{1, 0.f},  {2, 0.f}, {3, 0.f}, {4, 0.5f},
                                   {5, 0.8f}, {6, 1.f}, {7, 1.f}};
  int32_t adShowCount = 0;
  std::string useGreenBood, towerInitAd, towerScrollAd, oneKeyOpenChest, specialholiday, bbsUrl;
  std::string bCashActorForFaLL, iapOn, isRedeeminfo;
};
std::optional<ServerFlags> flags;

// Calls `read` with the two sides of each "a:b" in a list separated by commas; others are skipped.
template <class Read>
void ForEachPair(std::string_view list, Read read) {
  while (!list.empty()) {
    const std::string_view item = list.substr(0, list.find(','));
    list.remove_prefix(std::min(list.size(), item.size() + 1));
    if (const size_t colon = item.find(':'); colon != item.npos)
      read(item.substr(0, colon), item.substr(colon + 1));
  }
}

void ReadForThisVersion(std::string_view list, std::string& value) {
  ForEachPair(list, [&](std::string_view version, std::string_view found) {
    if (version == Build::Text("version")) value = found;
  });
}

void ReadChances(std::string_view list, ChanceTable& table) {
  if (list.empty()) return;
  table.clear();
  ForEachPair(list, [&](std::string_view offer, std::string_view percent) {
    const auto number = ParseNumber<int32_t>(offer);
    const auto chance = ParseNumber<float>(percent);
    if (number && chance) table[*number] = *chance * 0.01f;
  });
}

void ReadConfiguration(const std::string& text, const std::string& country) {
  const JsonNode map = JsonNode::Parse(text)["Map"];
  if (!map.IsObject() || !flags) return;
  Debug("SdkHelper", "岚拓服务配置:{}", map.Dump());
  const auto ownOr = [&](const std::string& key) {
    const std::string own = map[key + "_" + country].Text();
    return own.empty() ? map[key].Text() : own;
  };
  flags->useGreenBood = map["useGreenBood"].Text();
  flags->towerInitAd = map["towerInitAd"].Text();
  flags->towerScrollAd = map["towerScrollAd"].Text();
  flags->oneKeyOpenChest = map["oneKeyOpenChest"].Text();
  flags->specialholiday = map["specialholiday"].Text();
  flags->bbsUrl = map["bbsurl"].Text();
  flags->bCashActorForFaLL = map["bCashActorForFaLL"].Text();
  ReadForThisVersion(map["iapswitch"].Text(), flags->iapOn);
  ReadForThisVersion(map["redeeminfo"].Text(), flags->isRedeeminfo);
  ReadChances(ownOr("adrate"), flags->adShowProbability);
  ReadChances(ownOr("noadrate"), flags->adShowProbabilityVIP);
  Debug("SdkHelper", "岚拓服务获取结束");
  if (SdkHelper::whenConfigured) SdkHelper::whenConfigured();
}

ServerFlags& Flags() {
  if (flags) return *flags;
  flags.emplace();
  KestromService::SverConfig(
      [country = SdkHolder::GetCountryCode()](int code, const std::string& text) {
        if (code == 1) ReadConfiguration(text, country);
      });
  Debug("SdkHelper", "岚拓服务获取");
  return *flags;
}

bool IsTrue(std::string_view flag) { return flag == "true"; }
}  // namespace

AT_QUIT(SdkHelper::Reset())

void SdkHelper::Reset() {
  flags.reset();
  whenConfigured = nullptr;
}

bool SdkHelper::IsUseGreenBlood() { return IsTrue(Flags().useGreenBood); }
bool SdkHelper::IsTowerDefenseInitStrengthAd() { return IsTrue(Flags().towerInitAd); }
bool SdkHelper::IsTowerDefenseScrollPropAd() { return IsTrue(Flags().towerScrollAd); }
bool SdkHelper::OpenChestBtn() { return IsTrue(Flags().oneKeyOpenChest); }
bool SdkHelper::GetIsSpecialholday() { return IsTrue(Flags().specialholiday); }
std::string SdkHelper::GetBBSUrl() { return Flags().bbsUrl; }
bool SdkHelper::GetIsbCashActorForFaLL() { return IsTrue(Flags().bCashActorForFaLL); }
bool SdkHelper::IsIapOn() { return IsTrue(Flags().iapOn); }
bool SdkHelper::IsOpenTime() { return IsTrue(Flags().isRedeeminfo); }
void SdkHelper::SetUseGreenBlood() { Flags().useGreenBood = "true"; }

bool SdkHelper::ShowAdButton(int) {
  constexpr int fewestStages = 4;  // newcomers are left alone
  const PlayerDataManage* player = PlayerDataManage::_instance;
  if (player && player->_save_data._past_stage_list.Count() < fewestStages) return false;
  const ChanceTable& chances =
      player && player->IsVIP() ? Flags().adShowProbabilityVIP : Flags().adShowProbability;
  int32_t& offers = Flags().adShowCount;
  if (++offers <= static_cast<int32_t>(chances.size())) {
    const auto chance = chances.find(offers);
    if (chance == chances.end() || chance->second <= Chance::Unit()) return false;
  }
  offers = 0;
  return true;
}

std::string SdkHelper::GetDeviceId() { return Device().uniqueId; }

void SdkHelper::GetServerTime(SdkCallback callback) {
  Flags();
  KestromService::Serverinfo(std::move(callback));
}
void SdkHelper::GetAnoncementRps(const std::string& version, const std::string& language,
                                 SdkCallback callback) {
  Flags();
  KestromService::GetAnoncementRps(std::to_string(SdkFuc::ChannelInt), version, language,
                                   std::move(callback));
}
void SdkHelper::GetActivityRps(const std::string& language, SdkCallback callback) {
  Flags();
  KestromService::GetActivityRps(std::to_string(SdkFuc::ChannelInt), language, std::move(callback));
}
void SdkHelper::ObtainItemByCode(const std::string& code, SdkCallback callback) {
  KestromService::RedemptionCode(code, std::move(callback));
}
void SdkHelper::MoniLogin(SdkCallback callback) {
  KestromService::Login({.nickName = "Test", .userID = GetDeviceId()}, std::move(callback));
}
