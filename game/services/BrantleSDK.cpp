#include "game/services/BrantleSDK.h"

#include <deque>
#include <utility>
#include <vector>

#include "engine/content/Json.h"
#include "engine/platform/AtQuit.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"
#include "engine/platform/WallClock.h"
#include "game/profile/OnlineDataManage.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/services/DovkaServiceLocal.h"
#include "game/services/KestromService.h"

namespace {
using PartnerAnswer = BrantleSDK::Callback;
constexpr const char* kBrantle = "BrantleSDK";
constexpr int good = 200, notLoggedIn = 401;  // the "Code" of a reply

// Who asked first is answered first, and once. Logins alone are told to the same one again. One
// video shows at a time: whoever began the last one is answered.
struct Pending {
  PartnerAnswer login, ad;
  std::deque<PartnerAnswer> saves, loads;
  std::vector<PartnerAnswer> socialLogins;
  bool adRewarded = false;
};
Pending pending;

void Answer(const PartnerAnswer& callback, int code, const std::string& text) {
  if (callback) callback(code, text);
}

void Answer(std::deque<PartnerAnswer>& waiting, int code, const std::string& text) {
  if (waiting.empty()) return;
  const PartnerAnswer callback = std::move(waiting.front());
  waiting.pop_front();
  Answer(callback, code, text);
}

bool IsGood(const std::string& reply) { return JsonNode::Parse(reply)["Code"].Integer() == good; }

void HearLogin(const std::string& reply) {
  const bool success = IsGood(reply);
  if (success) {
    const JsonNode node = JsonNode::Parse(reply);
    BrantleSDK::PlayerData = reply;
    BrantleSDK::userId = node["UserID"].Text();
    BrantleSDK::email = node["UserEmail"].Text();
  }
  Answer(pending.login, success ? 1 : 2, reply);
}

// A cloud on a server knows a player by his login at the publisher's service. Without one it
// refuses him, and the next request tries again.
void WithLogin(const std::function<void()>& ask) {
  if (!OutsideServices::IsCloudOnline() || !KestromService::tokenid.empty()) return ask();
  UserGraph user = KestromService::user;
  if (user.userID.empty()) user.userID = BrantleSDK::userId;
  if (!user.userID.empty())
    return KestromService::Login(user, [ask](int, const std::string&) { ask(); });
  Services().LogIn();
  ask();
}

// Each account has a slot of its own. Only a folder of this machine needs none outside China.
CloudSlot SlotOf(const std::string& account) {
  const bool isLoggedIn = account == KestromService::userid;
  return {.name = BrantleSDK::SaveName64,
          .account = account,
          .token = isLoggedIn ? KestromService::tokenid : "",
          .isOwn = [account](const std::string& copy) {
            const std::string owner = OnlineDataManage::AccountOf(copy);
            return owner.empty() || owner == account;
          }};
}

// Of who plays now: another account may have come when the login answers.
void WithSlot(const std::function<void(const CloudSlot&)>& ask) {
  const std::string account = PlayerDataManage::_instance ? Player().AppID : "";
  WithLogin([=] {
    const bool isLoginAll = account.empty() && OutsideServices::IsCloudOnline();
    ask(SlotOf(isLoginAll ? KestromService::userid : account));
  });
}

void NoteRefusal(const std::string& reply) {  // the login has run out
  if (JsonNode::Parse(reply)["Code"].Integer() == notLoggedIn) KestromService::tokenid.clear();
}

void HearSave(const std::string& reply) {
  NoteRefusal(reply);
  Answer(pending.saves, IsGood(reply) ? 1 : 2, reply);
}

void HearLoad(const std::string& reply) {
  NoteRefusal(reply);
  const bool success = IsGood(reply);
  Answer(pending.loads, success ? 1 : 2, success ? JsonNode::Parse(reply)["Data"].Text() : reply);
}

void HearAdReward(const std::string&) { pending.adRewarded = true; }

void HearAdClosed(const std::string&) {
  const bool rewarded = std::exchange(pending.adRewarded, false);
  Answer(std::exchange(pending.ad, nullptr), rewarded ? 1 : 2, rewarded ? "" : "广告没有播放完成");
}

void HearSocialLogin(const std::string& reply) {
  const bool success = IsGood(reply);
  for (const PartnerAnswer& callback : std::exchange(pending.socialLogins, {}))
    Answer(callback, success ? 1 : 2, success ? reply : "");
}

// Installs that no advertisement brought are reported once.
void HearConversion(const std::string& report) {
  std::string status = JsonNode::Parse(report)["af_status"].Text();
  for (char& c : status) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
  if (status != "ORGANIC" || Settings::Has("zilaishui")) return;
  BrantleSDK::LogEvent("zilaishui", {});
  Settings::Set("zilaishui", 1);
}

void Hear(const std::string& message, const std::string& text) {
  static const std::map<std::string, void (*)(const std::string&)> listeners = {
      {"loginGame", HearLogin},
      {"saveGame", HearSave},
      {"loadGame", HearLoad},
      {"loginUseFacebookDidComplete", HearSocialLogin},
      {"rewardedVideoAdShouldReward", HearAdReward},
      {"onRewardedVideoCompleted", HearAdReward},
      {"rewardedVideoDidDisappear", HearAdClosed},
      {"onRewardedVideoClosed", HearAdClosed},
      {"ConversionData", HearConversion}};
  Debug(kBrantle, "{}: {} bytes", message, text.size());
  if (const auto listener = listeners.find(message); listener != listeners.end())
    listener->second(text);
}

DovkaServiceLocal::Extra DescribePlayer() {
  const PlayerDataManage* player = PlayerDataManage::_instance;
  if (!player) {
    Error(kBrantle, "the day's first login came before the profile");
    return {};
  }
  DovkaServiceLocal::Extra labels{
      {"gold", std::to_string(player->GetGoldNumber())},
      {"diamond", std::to_string(player->GetDiamondNumber())},
      {"level", std::to_string(player->_save_data._past_stage_list.Count())},
      {"military", std::to_string(player->GetMilitaryExploitsNumber())}};
  if (RolesDataManage::_instance)
    labels.emplace_back("heroNum",
                        std::to_string(RolesDataManage::_instance->GetUnlockRole().Count()));
  return labels;
}

void ReportFirstLoginOfTheDay() {
  if (UtcSeconds() <= Settings::Int("UpTime")) return;
  const DateTime tomorrow = Midnight(LocalNow()) + std::chrono::days(1);
  Settings::Set("UpTime", static_cast<int32_t>(ToUtcMilliseconds(tomorrow) / 1000));
  const DovkaServiceLocal::Extra player = DescribePlayer();
  DovkaServiceLocal::Login(Device().uniqueId, player, nullptr);
  BrantleSDK::LogEvent("GameLogin", {player.begin(), player.end()});
}
}  // namespace

AT_QUIT(BrantleSDK::Reset())

void BrantleSDK::Reset() {
  pending = {};
  userId = email = PlayerData = "";
}

void BrantleSDK::Init() {
  Services().listener = Hear;
  GameLogin([](int code, const std::string&) {
    DovkaServiceLocal::SetAccountId(code == 1 ? userId : Device().uniqueId);
    ReportFirstLoginOfTheDay();
  });
}

void BrantleSDK::GameLogin(Callback callback) {
  if (!PlayerData.empty()) return Answer(callback, 1, PlayerData);
  pending.login = std::move(callback);
  Services().LogIn();
}

void BrantleSDK::SaveToCloud(const std::string& data, Callback callback) {
  pending.saves.push_back(std::move(callback));
  WithSlot([data](const CloudSlot& slot) { Services().SaveSlot(slot, data); });
}

void BrantleSDK::LoadFromCloud(Callback callback) {
  pending.loads.push_back(std::move(callback));
  WithSlot([](const CloudSlot& slot) { Services().LoadSlot(slot); });
}

bool BrantleSDK::IsAdReady() {
  const bool ready = Services().adReady;
  Debug(kBrantle, "广告IsReady? {}", ready ? "True" : "False");
  return ready;
}

void BrantleSDK::OpenAd(const std::string& placement, Callback callback) {
  Debug(kBrantle, "打开广告:{}", placement);
  if (!IsAdReady()) return Answer(callback, 3, "广告没有准备好");
  pending.ad = std::move(callback);
  Services().ShowAd();
}

void BrantleSDK::ForgetAd() { pending.ad = nullptr; }

void BrantleSDK::LogEvent(const std::string& event, const Labels& labels) {
  Services().Report(event, labels);
}
void BrantleSDK::StartLevel(const std::string& level) {
  Services().Report("startLevel", {{"level", level}});
}
void BrantleSDK::OutLevel(const std::string& level, bool success) {
  Services().Report(success ? "finishLevel" : "failLevel", {{"level", level}});
}

void BrantleSDK::PostScore(int score, const std::string& board) {
  Services().SubmitScore(board, score);
}
void BrantleSDK::ShowLeaderboard(const std::string& board) { Services().ShowBoard(board); }

void BrantleSDK::FbLogin(Callback callback) {
  pending.socialLogins.push_back(std::move(callback));
  Services().SocialLogIn();
}
