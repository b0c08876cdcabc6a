#include "game/menus/tutorial/NavalGuideControler.h"

#include "engine/animation/Animator.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/hud/GamingUI.h"
#include "game/foundation/GlobalConfig.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/UIBase.h"
#include "game/foundation/ui/UIDatamManager.h"
#include "game/menus/LayerControler.h"
#include "game/menus/tutorial/MainSceneGuide.h"
#include "game/menus/tutorial/Moment.h"
#include "game/menus/tutorial/TypeControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapItem.h"

REGISTER(NavalGuideControler, Component)

using N = NavalGuideControler;

namespace {
constexpr float kBreath = 0.3f, kMenuSettles = 0.5f;  // seconds before a speech
constexpr size_t kReadingBlanks = 28;                 // each takes a letter's time
constexpr int kSecondStageAdScore = 60;

bool IsPassed(int stage) { return UIDatamManager::_instance->MapIsComplete(stage); }

void Report(const char* moment) {
  SdkHolder::LogEvent(SdkEventName::NavalGuideSetp, {{"NavalGuideSetp", moment}});
}

// The badge of the map tab leads to the second stage.
bool IsMapBadgeShown() {
  return LayerControler::_instence &&
         LayerControler::_instence->_redPointList[LayerControler::Map]->object->IsOn();
}
}  // namespace

bool N::IsNavalGuide() const { return Player().NavalGuideStep() < 5; }
bool N::IsLevelOneGuide() { return Player().NavalGuideStep() == 0; }
bool N::IsLevelOneVectory() const { return Player().NavalGuideStep() == 1 && GuideStep == kWon; }
bool N::IsNeedSatrtGame() const { return Player().NavalGuideStep() > 2; }

bool N::IsTeaching() {
  const TypeControler* speech = TypeControler::_instence;
  return (speech && (speech->IsSpeaking() || speech->mask->IsOn())) ||
         (MainSceneGuide::_instence && MainSceneGuide::_instence->IsPointing());
}

void N::Started() {
  // Gifts along the level bar come without a video; what would explain them stays silent.
  Player().SetBuyFreeGetLevelReward(true);
  Player().SetFreeGetLevelReward(true);
  Player().UpUnlockLevelAll();
  // Shovels found in a battle are explained at home, once the main line has had its say.
  if (Player().NavalGuideStep() >= 4 && Player().GetShovelNumber() > 0) is_getshovel = true;
}

void Teach(Moment moment) {
  if (N::_instence) N::_instence->StartGuideStep(static_cast<int>(moment));
}

void N::StartGuideStep(int Step) {
  switch (static_cast<Moment>(Step)) {
    case Moment::FirstBattleBegins:
      return CallLater(&N::StartSpeakOne, kBreath);
    case Moment::CaptainMoves:
      return StageOneStartGame();
    case Moment::BattleWon:
      return InVictoryLayer();
    case Moment::HomeFromFirstBattle:
      if (Player().NavalGuideStep() == 1) InTurn(&N::InMainSceneSpeak, kMenuSettles);
      return;
    case Moment::InformationEntered:
      return InInformationLayer();
    case Moment::SecondBattleBegins:
      return CallLater(&N::StartSpeakTwoStage, kBreath);
    case Moment::HomeFromSecondBattle:
      if (IsFarewellDue()) InTurn(&N::InMainSceneSatrtSpeakOne, kMenuSettles);
      return;
    case Moment::ShovelsAtHome:
      return InTurn(&N::StartShovelGuide);
    case Moment::FirstTileTapped:
      return OnShovelButton();
    case Moment::Dug:
      return FinishShovel();
    case Moment::FirstEscapeBegins:
      return CallLater(&N::StartChallengeGuide, kBreath);
    case Moment::BossTileChosen:
      return FirstClickBossPoint();
    case Moment::BossBeaten:
      return FirstVectoryBossPoint();
    case Moment::SurvivalTileChosen:
      return FirstClickEndless();
    case Moment::LoneHeroWantsToFight:
      return HaveTwoRole();
    case Moment::ManyGiftsBehindVideos:
      return BuyFreeADS();
    case Moment::FewGiftsBehindVideos:
      return FreeADS();
    case Moment::MapInView:
      return OnClickTwoStage();
    case Moment::ChapterButtonAppears:
      return ChapterSpeakOne();
    case Moment::ChaptersOpen:
      return CallLater(&N::ChaperPointGetRewardButton, kBreath);
    case Moment::ChapterGiftTaken:
      return ChaperGetRward();
    case Moment::SquadScreenOpens:
      return RoselectSpeak();
    case Moment::MapTabEntered:
      return BeginTwoStageOne();
    case Moment::SecondTileTapped:
      return BeginTwoStageTwo();
    case Moment::SecondStageStarts:
      return ClickBeginTwoStageTwo();
  }
}

// ---------------------------------------------------------------------------------------- means
void N::Say(Speaker speaker, const char* key, bool confirm) {
  if (TypeControler::_instence)
    TypeControler::_instence->ShowSpeak(speaker, GetText("UI", key), confirm);
}

// For a speech that leaves by itself once it is typed: blanks at its end give time to read it.
void N::SayInPassing(Speaker speaker, const char* key) {
  if (TypeControler::_instence)
    TypeControler::_instence->ShowSpeak(speaker,
                                        GetText("UI", key) + std::string(kReadingBlanks, ' '));
}

// None in a battle, and on another chapter's board.
SceneObject* N::Tile(int stage) {
  return MapGeneration::_instance ? MapGeneration::_instance->GetFristMap(stage) : nullptr;
}

void N::ClickTile(int stage) {
  if (SceneObject* tile = Tile(stage)) tile->Get<MapItem>()->Click();
}

// Several lessons may fall due in one moment; none talks into another.
void N::InTurn(Action lesson, float delay) { StartRoutine(&N::WaitForTurn, lesson, delay); }

Routine N::WaitForTurn(Action lesson, float delay) {
  const ChapterControl* chapters = ChapterControl::_instance.get();
  while (IsTeaching() || (chapters && chapters->is_lockanimal)) co_await NextFrame();
  if (delay > 0) {  // meanwhile no tap leads away from what the lesson is about
    TypeControler::_instence->mask->Show(true);
    co_await Seconds(delay);
    TypeControler::_instence->mask->Show(false);
  }
  (this->*lesson)();
}

// --------------------------------------------------------------------------------- first battle
void N::StartSpeakOne() {
  if (Player().NavalGuideStep() != 0 || GuideStep != 0) return;
  if (GlobalConfig::_instance) GlobalConfig::_instance->DeviceCheck();
  GuideStep = 1;
  Report("开始第一关第一句话");
  Say(Speaker::Sir, "GuideSpeakAddMain1");
}

void N::SpeakTwo() {
  if (Player().NavalGuideStep() != 0 || GuideStep != 1) return;
  GuideStep = 2;
  Say(Speaker::Anderson, "GuideSpeakAddMain2");
}

void N::SpeakThree() {
  if (Player().NavalGuideStep() != 0 || GuideStep != 2) return;
  GuideStep = 3;
  Say(Speaker::Sir, "GuideSpeakAddMain3");
}

void N::OpenGuideTouch() {
  if (Player().NavalGuideStep() != 0 || GuideStep != 3) return;
  HideSpeech();
  TouchMoveNode->Child(0)->Get<Text>()->SetText(GetText("UI", "GuideMoveHand"));
  TouchMoveNode->SetScale(0.7f);
  TouchMoveNode->Show(true);
  Sequence()
      .Append(ScaleTo(TouchMoveNode, 1.2f, 0.2f))
      .Append(ScaleTo(TouchMoveNode, 1.f, 0.2f))
      .Call(this, [this] { anim->Play("GuideTouchMove"); });
  GuideStep = kHintShown;
  Report("开始引导移动手指");
}

void N::StageOneStartGame() {
  if (Player().NavalGuideStep() == 0 && GuideStep == kHintShown) {
    Button* pause = GamingUI::_instance->stop_button;
    pause->interactable = pause->Get<Image>()->takesTouches = true;
    GuideStep = kMoved;
    CloseGuideTouch();
    StartSpawner();
  } else if (UIDatamManager::_instance->is_restart && !IsCallPending(&N::StartSpeakOne)) {
    StartSpawner();
  }
}

void N::CloseGuideTouch() {
  anim->Enable(false);
  StopTweens(TouchMoveNode);  // it may still be coming in
  FadeTo(UIBase::AddCompents(TouchMoveNode), 0, 0.2f).Ease(InQuadratic);
  ScaleTo(TouchMoveNode, 0.5f, 0.3f).Then(this, [this] { TouchMoveNode->Show(false); });
}

// Moving reports every frame; the dead come once.
void N::StartSpawner() {
  if (hasStartedSpawner_ || !MonsterManage::_instance) return;
  hasStartedSpawner_ = true;
  MonsterManage::_instance->StarGame();
}

void N::InVictoryLayer() {
  if (Player().NavalGuideStep() != 0 || GuideStep != kMoved) return;
  Player().SetNavalGuideStep(1);
  GuideStep = kWon;
}

// -------------------------------------------------------------------------- between the battles
void N::InMainSceneSpeak() {
  if (Player().NavalGuideStep() != 1) return;
  GuideStep = kSentToInformation;
  Say(Speaker::Narrator, "GuideSpeak10");
}

void N::InInformationLayer() {
  if (Player().NavalGuideStep() != 1 || GuideStep != kSentToInformation) return;
  GuideStep = kAtInformation;
  MainSceneGuide::_instence->CloseThisGuide();
  Player().SetNavalGuideStep(2);
  InTurn(&N::InformationInvoke, kBreath);
  Report("进入信息界面长官开始说话");
}

void N::InformationInvoke() { Say(Speaker::Sir, "GuideSpeak32"); }

void N::OnClickTwoStage() {
  const LayerControler* shell = LayerControler::_instence;
  if (shell && shell->lastButtonIndex == LayerControler::Map && !IsPassed(kSecondStage))
    ClickTile(kSecondStage);
}

void N::BeginTwoStageOne() {
  if (Player().IsClickTwoFight() || !IsMapBadgeShown() || BeginTwoStageStep != 0) return;
  if (GuideShovelStep != 0 && !Player().NavalGuideShovel()) return;
  const SceneObject* tile = Tile(kSecondStage);
  if (!tile) return;
  LayerControler::_instence->SetDownFiveButton(false);
  // The board may have been dragged away, and it is about to be locked.
  MapControl::_instance->ToMove(static_cast<float>(tile->Get<MapItem>()->Coordinate._stage_y),
                                true);
  InTurn(&N::InvokeBeginTwoStageOne, kBreath);
}

void N::InvokeBeginTwoStageOne() {
  SceneObject* tile = Tile(kSecondStage);
  if (!tile) return LayerControler::_instence->OpenAllButton();
  BeginTwoStageStep = 1;
  LayerControler::_instence->CloseAllButton(false);
  MapControl::_instance->MapPlaneClickControl(MapControl::LockAll, kSecondStage);
  MapControl::_instance->MapPlaneClickControl(MapControl::FreeOne, kSecondStage);
  MainSceneGuide::_instence->PointToPointMap(tile, 0.1f);
}

// The hand goes on even if news on another tab has put the map's badge out meanwhile: with
// everything else locked, it must not stay on the tile.
void N::BeginTwoStageTwo() {
  if (BeginTwoStageStep != 1) return;
  BeginTwoStageStep = 2;
  LayerControler::_instence->SetDownFiveButton(false);
  MapControl::_instance->MapPlaneClickControl(MapControl::LockAll, kSecondStage);
  MainSceneGuide::_instence->PointToPoint(MapControl::_instance->begingame_button->object, 0.1f);
}

void N::ClickBeginTwoStageTwo() {
  if (Player().IsClickTwoFight()) return;
  Player().SetIsClickTwoFight(true);
  SdkHolder().ShowAdButton(kSecondStageAdScore);  // counts as an offer; none is made
}

// -------------------------------------------------------------------------------- second battle
void N::StartSpeakTwoStage() {
  if (Player().NavalGuideStep() == 2) {
    Player().SetNavalGuideStep(3);
    GuideStep = 0;
    Say(Speaker::Sir, "GuideSpeakAddMain4");
    Report("第二关开始第一句话");
  }
  if (IsFarewellDue()) StartSpawner();
}

void N::SpeakTwoStageTwo() {
  if (Player().NavalGuideStep() != 3 || GuideStep != 0) return;
  GuideStep = 1;
  Say(Speaker::Sir, "GuideSpeakAddMain5");
}

void N::SpeakThreeStageTwo() {
  if (Player().NavalGuideStep() != 3 || GuideStep != 1) return;
  GuideStep = 2;
  SayInPassing(Speaker::Jerry, "GuideSpeakAddMain6");
}

// ------------------------------------------------------------------------------- the last words
bool N::IsFarewellDue() const { return Player().NavalGuideStep() == 3 && IsPassed(kSecondStage); }

void N::InMainSceneSatrtSpeakOne() {
  if (!IsFarewellDue()) return;
  GuideStep = 0;
  Player().SetNavalGuideStep(4);
  Say(Speaker::Sir, "GuideSpeakAddMain7");
  Report("第二关结束进入主界面开始第一句话");
}

void N::InMainSceneSpeakTwo() {
  if (Player().NavalGuideStep() != 4 || GuideStep != 0) return;
  GuideStep = 1;
  Say(Speaker::Sir, "GuideSpeakAddMain8");
}

void N::InMainSceneSpeakThree() {
  if (Player().NavalGuideStep() != 4 || GuideStep != 1) return;
  GuideStep = 2;
  Say(Speaker::Jerry, "GuideSpeakAddMain9");
}

// From here on nobody leads him: the next street lies chosen before him.
void N::LeaveHimToHisWay() {
  HideSpeech();
  GuideStep = 3;
  if (MapGeneration::_instance) MapGeneration::_instance->SelectNext();
}
