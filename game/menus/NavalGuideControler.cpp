#include "game/menus/NavalGuideControler.h"

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/platform/Settings.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/battle/GamingUI.h"
#include "game/battle/MonsterManage.h"
#include "game/foundation/GlobalConfig.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/foundation/UIBase.h"
#include "game/foundation/UIDatamManager.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/menus/LayerControler.h"
#include "game/menus/MainSceneGuide.h"
#include "game/menus/TypeControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/rewards/RewardPopUp.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapItem.h"

REGISTER(NavalGuideControler, Component)

namespace {
PlayerDataManage& Player() { return *PlayerDataManage::_instance; }

void Say(Speaker speaker, const char* key, bool confirm = false) {
  if (TypeControler::_instence)
    TypeControler::_instence->ShowSpeak(speaker, GetText("UI", key), confirm);
}
void Report(const char* moment) {
  SdkHolder::LogEvent(SdkEventName::NavalGuideSetp, {{"NavalGuideSetp", moment}});
}
bool IsPassed(int stage) { return UIDatamManager::_instance->MapIsComplete(stage); }

// The badge of the map tab leads to the second stage.
bool LeadsToSecondStage() {
  return LayerControler::_instence &&
         LayerControler::_instence->_redPointList[LayerControler::Map]->object->IsOn();
}
}  // namespace

bool NavalGuideControler::IsNavalGuide() const { return Player().NavalGuideStep() < 5; }
bool NavalGuideControler::IsLevelOneGuide() { return Player().NavalGuideStep() == 0; }
bool NavalGuideControler::IsLevelOneVectory() const {
  return Player().NavalGuideStep() == 1 && GuideStep == 14;
}
bool NavalGuideControler::IsNeedSatrtGame() const { return Player().NavalGuideStep() > 2; }

// Gifts along the level bar come without a video; what would explain them stays silent.
void NavalGuideControler::Started() {
  Player().SetBuyFreeGetLevelReward(true);
  Player().SetFreeGetLevelReward(true);
  Player().UpUnlockLevelAll();
}

void NavalGuideControler::StartGuideStep(int Step) {
  using N = NavalGuideControler;
  switch (Step) {
    case 1:
      return CallLater(&N::StartSpeakOne, 0.3f);  // a battle begins
    case 2:
      return StageOneStartGame();  // the captain moves
    case 3:
      return InVictoryLayer();
    case 4:
      return CallLater(&N::InMainSceneSpeak, 0.5f);  // the menu opens
    case 5:
      return InInformationLayer();
    case 6:
      return CallLater(&N::StartSpeakTwoStage, 0.3f);  // a battle begins
    case 7:
      return CallLater(&N::InMainSceneSatrtSpeakOne, 0.5f);  // the menu opens
    case 10:
      return StartShovelGuide();  // there are shovels
    case 11:
      return OnShovelButton();  // the first tile was tapped
    case 12:
      return FinishShovel();
    case 20:
      return CallLater(&N::StartChallengeGuide, 0.3f);  // an escape begins
    case 30:
      return FirstClickBossPoint();
    case 31:  // a boss was beaten
      if (!Player().FirstVectoryBoss()) CallLater(&N::VectoryBossInvok, 0.3f);
      return;
    case 40:
      return FirstClickEndless();
    case 50:
      return HaveTwoRole();  // one hero is not enough
    case 70:
      return OnClickTwoStage();
    case 80:
      return ChapterSpeakOne();  // the chapter button appears
    case 81:
      return CallLater(&N::ChaperPointGetRewardButton, 0.3f);
    case 82:
      return ChaperGetRward();
    case 90:
      return RoselectSpeak();  // the squad is chosen
    case 100:
      return BeginTwoStageOne();  // the map is entered
    case 101:
      return BeginTwoStageTwo();  // tile 1002 was tapped
    case 102:
      return ClickBeginTwoStageTwo();  // stage 1002 starts
    default:
      return;
  }
}

// ------------------------------------------------------------------------------- first battle
void NavalGuideControler::StartSpeakOne() {
  if (Player().NavalGuideStep() != 0 || GuideStep != 0) return;
  if (GlobalConfig::_instance) GlobalConfig::_instance->DeviceCheck();
  GuideStep = 1;
  Report("开始第一关第一句话");
  Say(Speaker::Sir, "GuideSpeakAddMain1");
}

void NavalGuideControler::OpenGuideTouch() {
  if (Player().NavalGuideStep() != 0 || GuideStep != 3) return;
  TypeControler::_instence->HideAllSpeak();
  TouchMoveNode->Child(0)->Get<Text>()->SetText(GetText("UI", "GuideMoveHand"));
  TouchMoveNode->SetScale(0.7f);
  TouchMoveNode->Show(true);
  Sequence()
      .Append(ScaleTo(TouchMoveNode, 1.2f, 0.2f))
      .Append(ScaleTo(TouchMoveNode, 1.f, 0.2f))
      .Call([this] {
        if (Animator* hand = TouchMoveNode->Get<Animator>()) hand->Play("GuideTouchMove");
      });
  GuideStep = 12;
  Report("开始引导移动手指");
}

void NavalGuideControler::StageOneStartGame() {
  if (Player().NavalGuideStep() == 0 && GuideStep == 12) {
    Button* pause = GamingUI::_instance->stop_button;
    pause->interactable = pause->Get<Image>()->takesTouches = true;
    GuideStep = 13;
    if (Animator* hand = TouchMoveNode->Get<Animator>()) hand->Enable(false);
    FadeTo(UIBase::AddCompents(TouchMoveNode), 0, 0.3f);
    ScaleTo(TouchMoveNode, 0.5f, 0.3f).Then([node = TouchMoveNode] {
      if (node) node->Show(false);
    });
    StartSpawner();
  } else if (UIDatamManager::_instance->is_restart) {
    StartSpawner();
  }
}

// Moving reports every frame; the dead come once.
void NavalGuideControler::StartSpawner() {
  if (started_ || !MonsterManage::_instance) return;
  started_ = true;
  MonsterManage::_instance->StarGame();
}

void NavalGuideControler::InVictoryLayer() {
  if (Player().NavalGuideStep() != 0 || GuideStep != 13) return;
  Player().SetNavalGuideStep(1);
  GuideStep = 14;
}

// ------------------------------------------------------------------------- between the battles
void NavalGuideControler::InMainSceneSpeak() {
  if (Player().NavalGuideStep() != 1) return;
  GuideStep = 15;
  Say(Speaker::Narrator, "GuideSpeak10");
}

void NavalGuideControler::InInformationLayer() {
  if (Player().NavalGuideStep() != 1 || GuideStep != 15) return;
  GuideStep = 16;
  MainSceneGuide::_instence->CloseThisGuide();
  Player().SetNavalGuideStep(2);
  CallLater(&NavalGuideControler::InformationInvoke, 0.3f);
  Report("进入信息界面长官开始说话");
}

void NavalGuideControler::InformationInvoke() { Say(Speaker::Sir, "GuideSpeak32"); }

void NavalGuideControler::OnClickTwoStage() {
  if (IsPassed(1002) || LayerControler::_instence->lastButtonIndex != LayerControler::Map) return;
  if (SceneObject* tile = MapGeneration::_instance->GetFristMap(1002))
    tile->Get<MapItem>()->Click();
}

void NavalGuideControler::BeginTwoStageOne() {
  if (Player().IsClickTwoFight() || !LeadsToSecondStage() || BeginTwoStageStep != 0) return;
  if (GuideShovelStep != 0 && !Player().NavalGuideShovel()) return;
  if (!MapGeneration::_instance->GetFristMap(1002)) return;  // another chapter's board
  LayerControler::_instence->SetDownFiveButton(false);
  CallLater(&NavalGuideControler::InvokeBeginTwoStageOne, 0.3f);
}

void NavalGuideControler::InvokeBeginTwoStageOne() {
  SceneObject* tile = MapGeneration::_instance->GetFristMap(1002);
  if (!tile) return LayerControler::_instence->OpenAllButton();
  BeginTwoStageStep = 1;
  LayerControler::_instence->CloseAllButton(false);
  MapControl::_instance->MapPlaneClickControl(1, 1002);
  MapControl::_instance->MapPlaneClickControl(2, 1002);
  MainSceneGuide::_instence->PointToPointMap(tile, 0.1f);
}

void NavalGuideControler::BeginTwoStageTwo() {
  if (!LeadsToSecondStage() || BeginTwoStageStep != 1) return;
  BeginTwoStageStep = 2;
  LayerControler::_instence->SetDownFiveButton(false);
  MapControl::_instance->MapPlaneClickControl(1, 1002);
  MainSceneGuide::_instence->PointToPoint(MapControl::_instance->begingame_button->object, 0.1f);
}

void NavalGuideControler::ClickBeginTwoStageTwo() {
  if (!Player().IsClickTwoFight()) Player().SetIsClickTwoFight(true);
}

// ------------------------------------------------------------------------------- second battle
void NavalGuideControler::StartSpeakTwoStage() {
  if (Player().NavalGuideStep() == 2) {
    Player().SetNavalGuideStep(3);
    GuideStep = 0;
    Say(Speaker::Sir, "GuideSpeakAddMain4");
    Report("第二关开始第一句话");
  }
  if (Player().NavalGuideStep() == 3 && IsPassed(1002)) StartSpawner();
}

void NavalGuideControler::InMainSceneSatrtSpeakOne() {
  if (Player().NavalGuideStep() != 3 || !IsPassed(1002)) return;
  GuideStep = 0;
  Player().SetNavalGuideStep(4);
  Say(Speaker::Sir, "GuideSpeakAddMain7");
  Report("第二关结束进入主界面开始第一句话");
}

// ------------------------------------------------------------------------------------ digging
void NavalGuideControler::StartShovelGuide() {
  if (!RewardPopUp::_instence || RewardPopUp::_instence->IsShowThisLayer()) return;
  if (Player().NavalGuideShovel() || !Player().gotShovels || World::SceneName() != "MainUIScene")
    return;
  if (!MapGeneration::_instance->GetFristMap(1001)) return;  // another chapter's board
  MapControl& map = *MapControl::_instance;
  map.ToMove(1, true);
  LayerControler::_instence->CloseAllButton(true);
  StartRoutine(&NavalGuideControler::ShovelGuide);
  map.ControlBeginButtonClick(false, false, false, false);
}

Routine NavalGuideControler::ShovelGuide() {
  co_await ::Seconds(0.1f);
  LayerControler::_instence->OnButtonChangeLayer(LayerControler::Map, nullptr, false);
  co_await ::Seconds(0.5f);
  // Whoever welcomes the player home speaks first, but for headquarters: its way leads off the map.
  co_await Until(
      [] { return Player().NavalGuideStep() == 1 || !TypeControler::_instence->IsSpeaking(); });
  GuideShovelStep = 1;
  Say(Speaker::Sir, "GuideSpeakAdd6");
}

void NavalGuideControler::OnShovelButton() {
  if (Player().NavalGuideShovel() || GuideShovelStep != 1) return;
  CallLater([] { MainSceneGuide::_instence->ShowThisGuideShovelButton(); }, 0.45f);  // it slides in
  GuideShovelStep = 2;
}

void NavalGuideControler::FinishShovel() {
  MapControl::_instance->ControlBeginButtonClick(true, true, true, true);
  MainSceneGuide::_instence->CloseThisGuide();
  const bool wasLesson = !Player().NavalGuideShovel();
  Player().SetNavalGuideShovel(true);
  if (wasLesson) StartRoutine(&NavalGuideControler::GoOnAfterDigging);
}

// Back to what the lesson kept the player from: headquarters, or the next battle.
Routine NavalGuideControler::GoOnAfterDigging() {
  for (const bool shown : {true, false})
    co_await Until([shown] { return RewardPopUp::_instence->IsShowThisLayer() == shown; });
  co_await ::Seconds(0.5f);
  InMainSceneSpeak();
}

// --------------------------------------------------------------------------------- first times
void NavalGuideControler::StartChallengeGuide() {
  if (Player().NavalGuideChallenge()) return;
  Player().SetNavalGuideChallenge(true);
  NavalGuideChallengeStep = 1;
  Say(Speaker::Sir, "GuideSpeak22");
}

void NavalGuideControler::EscapeGuidanceBegin() {
  EscapeGuidance = true;
  Say(Speaker::Sir, "GuideSpeak24");
}

void NavalGuideControler::FirstClickBossPoint() {
  if (Player().FirstClickBoss() || ClickBoosStep != 0) return;
  Player().SetFirstClickBoss(true);
  ClickBoosStep = 1;
  Say(Speaker::Sir, "GuideSpeak33");
}

void NavalGuideControler::VectoryBossInvok() {
  Player().SetFirstVectoryBoss(true);
  VectoryBoss = true;
  Say(Speaker::Sir, "GuideSpeak34");
}

void NavalGuideControler::FirstClickEndless() {
  if (Player().FirstClickEndless()) return;
  Player().SetFirstClickEndless(true);
  ClickEndless = true;
  Say(Speaker::Sir, "GuideSpeak35");
}

void NavalGuideControler::HaveTwoRole() {
  if (Player().UnlockOneRole()) return;
  if (RolesDataManage::_instance->GetUnlockRole(0).Count() > 1) {
    Player().SetUnlockOneRole(true);
    MapControl::_instance->MapPlaneClickControl(3, 1001);
    return;
  }
  UnlockTwoRole = true;
  Say(Speaker::Sir, "GuideSpeakAdd8", true);
  MapControl::_instance->MapPlaneClickControl(1, 1001);
  if (Settings::Has("music")) return;  // reported once for each installation
  SdkHolder::LogEvent(SdkEventName::Guide_No_Anderson);
  Settings::Set("music", 1);
}

void NavalGuideControler::RoselectSpeak() {
  if (Player().RoleSelectionGuide() != 0 || RoleSelectStep != 0) return;
  Player().SetRoleSelectionGuide(1);
  RoleSelectStep = 1;
  Say(Speaker::Sir, "RoleSelectGuideSpeak2");
}

// ----------------------------------------------------------------------------------- chapters
void NavalGuideControler::ChapterSpeakOne() {
  if (ChapterDataManager::_instance->GetLastPassChater() != 1001) {
    if (Player().ChapterGuide() != 3) Player().SetChapterGuide(3);
  } else if (Player().ChapterGuide() < 3) {
    if (Player().gotShovels && !Player().NavalGuideShovel()) return;  // one lesson at a time
    Player().SetChapterGuide(1);
    Say(Speaker::Sir, "ChapterGuideSpeak1");
  }
}

void NavalGuideControler::ChaperPointGetRewardButton() {
  if (Player().ChapterGuide() != 1) return;
  ChapterControl& chapters = *ChapterControl::_instance;
  SceneObject* reward = chapters.GetRewardButton(1001);
  if (!reward) return;
  Player().SetChapterGuide(2);
  chapters.Notouch(1, 1001);
  chapters.Notouch(2, 1001);
  MainSceneGuide::_instence->PointToPoint(reward, 0.05f);
}

void NavalGuideControler::ChaperGetRward() {
  if (Player().ChapterGuide() != 2) return;
  Player().SetChapterGuide(3);
  MainSceneGuide::_instence->CloseThisGuide();
  Say(Speaker::Sir, "ChapterGuideSpeak2");
}
