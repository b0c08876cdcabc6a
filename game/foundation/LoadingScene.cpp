#include "game/foundation/LoadingScene.h"

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/ui/Text.h"
#include "game/battle/DefenseStageDataManage.h"
#include "game/foundation/ADLoading.h"
#include "game/foundation/ReadStageStaticData.h"
#include "game/foundation/StaticHelper.h"
#include "game/foundation/UIDatamManager.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/foundation/facade/SdkId.h"
#include "game/menus/NavalGuideControler.h"
#include "game/profile/OnlineDataManage.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(LoadingScene, Component)

void LoadingScene::Created() {
  _instance = this;
  SdkHolder::LogEvent(SdkEventName::InLogoUI);
  const bool splash = SdkId::Channel == "4399";
  if (LogoKaiping) LogoKaiping->Show(splash);
  if (splash)
    CallLater(&LoadingScene::PlayVRAXLogo, 1.5f);
  else
    PlayVRAXLogo();
}

void LoadingScene::PlayVRAXLogo() {
  if (LogoKaiping) LogoKaiping->Show(false);
  Get<Animator>()->Play("StartLoading");
}

void LoadingScene::OpenMainScence() {
  banben->SetText("ver:" + SdkHolder::GetVersionStr());
  Get<Animator>()->Play("OpenLoadData", 1);
  if (SdkHolder::IsChiese())
    CheckGamerVersion();
  else
    RequestData();
  GetHttpReuest();
}

// The Chinese edition asks first whether this version may still play, and who plays.
void LoadingScene::CheckGamerVersion() {
  ADLoading::_instance->OpenADLoading(ADLoading::Connecting);
  SdkHolder::CheckGamerVersion([self = Ref<LoadingScene>(this)](int code, const std::string&) {
    ADLoading::_instance->CloseADLoading();
    if (!self || (code != 1 && code != 3)) return;
    SdkHolder::LogEvent(SdkEventName::VersionEx);
    SdkHolder::ALogin(0, [self](int, const std::string& account) {
      PlayerDataManage::_instance->AppID = account;
      if (self) self->RequestData();
    });
  });
}

void LoadingScene::GetHttpReuest() {
  SdkBase::GetAnoncementRps(SdkHolder::GetVersionCode(), SdkHolder::GetCountryCode(),
                            [](int code, const std::string& text) {
                              if (auto news = StaticHelper::UnSerialAnoncement(code, text))
                                PlayerDataManage::_instance->SetanoncementRps(std::move(*news));
                            });
  SdkBase::GetActivityRps(SdkHolder::GetCountryCode(), [](int code, const std::string& text) {
    if (const auto offers = StaticHelper::UnSerialKestromActivities(code, text))
      PlayerDataManage::_instance->SetactivitiesRes(*offers);
  });
  const auto copyHoliday = [] {
    PlayerDataManage::_instance->SetisSpecialHoliday(SdkBase::GetIsSpecialholday());
  };
  SdkHelper::whenConfigured = copyHoliday;  // the flags come later
  copyHoliday();
}

void LoadingScene::RequestData() {
  DefenseStageDataManage::_instance->LoadinInitData();
  const PlayerDataManage& player = *PlayerDataManage::_instance;
  SdkHolder::SetRoleData(player.AppID, std::to_string(player._save_data._user_level));
  StartRoutine(&LoadingScene::WiatLoadScence);
}

// Time for the cloud to answer, and for the title to be seen.
Routine LoadingScene::WiatLoadScence() {
  if (waits) co_await ::Seconds(SdkHolder::IsChiese() ? 3.f : 5.f);
  is_turn = true;
  LoadScence();
}

void LoadingScene::BackRequestResult(const std::string& text) {
  if (is_turn || text.empty() || text == "No Save Files") return;
  OnlineDataManage::_instance->LoadOnlineData(text);
}

void LoadingScene::LoadScence() {
  Get<Animator>()->Play("CloseLoadData", 1);
  if (!NavalGuideControler::IsLevelOneGuide()) return World::LoadScene("MainUIScene");
  PlayerDataManage::_instance->_play_stage_id = 1001;
  UIDatamManager::_instance->OpenLoad(
      UIDatamManager::GetScenesName(ReadStageStaticData::_instance->GetDataByID(1001).Play_Scene));
}
