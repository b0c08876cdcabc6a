#include "game/services/NetworkCheck.h"

#include <cstdlib>

#include "engine/platform/AtQuit.h"
#include "engine/platform/Build.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/platform/ParseNumber.h"
#include "engine/platform/Web.h"
#include "game/profile/CloudPop.h"
#include "game/profile/OnlineDataManage.h"
#include "game/services/SdkHolder.h"
#include "game/services/SdkTools.h"

REGISTER(NetworkCheck, Component)

namespace {
constexpr const char* kCheck = "NetworkCheck";
constexpr float kFirstTime = 5, kNextTime = 10, kNextPage = 20;  // seconds
constexpr float kFirstCopy = 10, kNextCopy = 8;
constexpr int kMostTries = 10;      // to reach the cloud
constexpr int kOftenWrongBy = 120;  // seconds; a clock that is no worse is believed

int SinceStart() { return static_cast<int>(Time::unscaledNow); }
}  // namespace

AT_QUIT(NetworkCheck::bsyncDataWithCloud = false; NetworkCheck::SetServerTime(0))

void NetworkCheck::Created() { _instance = this; }

void NetworkCheck::Started() {
  if (!SdkHolder::IsChiese()) CallLater(&NetworkCheck::Sync_New_Haiwai, kFirstTime);
}

// ------------------------------------------------------------------------------ the server's time
int NetworkCheck::ServerTime() { return _serverTime + SinceStart(); }
void NetworkCheck::SetServerTime(int seconds) { _serverTime = seconds - SinceStart(); }
DateTime NetworkCheck::ServerDateTime() { return ToLocal(int64_t{ServerTime()} * 1000); }

bool NetworkCheck::PingNetAddress() {
  const Reachability network = Device().reachability;
  Debug(kCheck, "{}",
        network == Reachability::None    ? "无网络——环境"
        : network == Reachability::Local ? "wifi/网线——环境"
                                         : "运营商数据网络——环境");
  return network != Reachability::None;
}

void NetworkCheck::Sync_New_Haiwai() {
  SetServerTime(Sdk::TimeTool::GetSecTime());
  GetServerTime_New();
}

void NetworkCheck::GetServerTime_New() {
  if (PingNetAddress()) return SdkHolder::GetServerTime({this, &NetworkCheck::TakeTime});
  CallLater(&NetworkCheck::GetServerTime_New, kNextTime);
  SdkHolder::LogEvent(SdkEventName::NetWorkFaied_nowork_y, {{"code", SdkHolder::GetCountryCode()}});
  Debug(kCheck, "GetServerTime_New failed Network Not OK");
}

void NetworkCheck::TakeTime(int code, const std::string& text) {
  SdkLabels labels{{"code", SdkHolder::GetCountryCode()}};
  const auto told = code == 1 ? ParseNumber<int>(text) : std::nullopt;
  if (!told) {
    CallLater(&NetworkCheck::GetServerTime_New, kNextTime);
    labels["error"] = text;
    SdkHolder::LogEvent(SdkEventName::NetWorkFailed_y, labels);
    return Debug(kCheck, "GetServerTime_New Failed");
  }
  Believe(*told);
  SdkHolder::LogEvent(SdkEventName::NetWorkSuccess_y, labels);
  Debug(kCheck, "GetServerTime_New Success");
}

void NetworkCheck::Believe(int told) {
  const int own = Sdk::TimeTool::GetSecTime();
  const bool isOwnRight = std::abs(int64_t{own} - told) < kOftenWrongBy;
  SetServerTime(isOwnRight ? own : told);
}

void NetworkCheck::GetServerTime() {
  Send({.address = Build::Text("timePage")},
       [check = Ref<NetworkCheck>(this)](const WebReply& reply) {
         if (!check) return;
         const auto told = ParseNumber<int>(reply.body.substr(0, reply.body.find('.')));
         if (reply.IsGood() && told) return Believe(*told);
         Warn(kCheck, "服务器时间获取错误");
         check->CallLater(&NetworkCheck::GetServerTime, kNextPage);
       });
}

// -------------------------------------------------------------------------- the copy in the cloud
void NetworkCheck::LoadDataFormCloud_Time() {
  CallLater(&NetworkCheck::LoadDataFormCloud, kFirstCopy);
}

void NetworkCheck::LoadDataFormCloud() {
  if (SdkHolder::IsChiese() || ++times > kMostTries) return;
  SdkHolder::LoadFromCloud({this, &NetworkCheck::TakeCopy});
}

void NetworkCheck::LookAgain() {
  CancelCalls(&NetworkCheck::LoadDataFormCloud);
  times = 0;
  LoadDataFormCloud();
}

void NetworkCheck::TakeCopy(int code, const std::string& text) {
  if (code != 1) return CallLater(&NetworkCheck::LoadDataFormCloud, kNextCopy);
  if (OnlineDataManage::IsCopy(text) && OnlineDataManage::_instance->LoadOnlineData(text))
    CloudPopStage::ShowResult(CloudPopStage::Restored);
}
