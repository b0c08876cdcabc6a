// What a speech leads to once it stands complete on the screen.
#include <utility>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/escape/EscapeGameRule.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/ui/UIDatamManager.h"
#include "game/menus/LayerControler.h"
#include "game/menus/popups/Compolent.h"
#include "game/menus/tutorial/MainSceneGuide.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/menus/tutorial/TypeControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/ChapterControl.h"

using N = NavalGuideControler;

namespace {
constexpr float kLookAtExit = 1;  // seconds, where nobody speaks there

bool IsInBattle() { return UIDatamManager::_instance->gameState == GameState::Gaming; }
}  // namespace

// The order is a rule: of all that apply, the last one gets the tap.
void N::SpeechIsComplete() {
  OnTap(&N::HideSpeech);
  ContinueMainLine();
  ContinueFirstTimes();
  ContinueFreeAds();
  ContinueLessons();
  ContinueEscape();
}

void N::OnTap(Action next) { TypeControler::_instence->MaskButtonListenerChange({this, next}); }

void N::HideSpeech() { TypeControler::_instence->HideAllSpeak(false); }
void N::FadeSpeech() { TypeControler::_instence->HideAllSpeak(true); }

// ------------------------------------------------------------------------------------ main line
void N::ContinueMainLine() {
  static constexpr struct {
    int step, guideStep;
    Action next;
  } kRules[] = {{0, 1, &N::SpeakTwo},
                {0, 2, &N::SpeakThree},
                {0, 3, &N::OpenGuideTouch},
                {1, kSentToInformation, &N::PointAtInformation},
                {2, kAtInformation, &N::FadeSpeech},
                {3, 0, &N::SpeakTwoStageTwo},
                {3, 1, &N::SpeakThreeStageTwo},
                {4, 0, &N::InMainSceneSpeakTwo},
                {4, 1, &N::InMainSceneSpeakThree},
                {4, 2, &N::LeaveHimToHisWay}};
  const int step = Player().NavalGuideStep();
  for (const auto& rule : kRules)
    if (rule.step == step && rule.guideStep == GuideStep) OnTap(rule.next);
  if (step == 3 && GuideStep == 2) {  // the talk is over: here they come
    HideSpeech();
    StartSpawner();
  }
}

void N::PointAtInformation() {
  if (MainSceneGuide::_instence)
    MainSceneGuide::_instence->ShowThisGuideInfo(
        LayerControler::_instence->_buttonIcon[LayerControler::Information]->object);
  HideSpeech();
}

// ---------------------------------------------------------------------------------- first times
void N::ContinueFirstTimes() {
  if (ClickBoosStep == 1 && !IsInBattle()) {
    HideSpeech();
    ClickBoosStep = 2;
  }
  if (std::exchange(VectoryBoss, false)) OnTap(&N::HideSpeech);
  if (std::exchange(ClickEndless, false)) OnTap(&N::HideSpeech);
  if (RoleSelectStep == 1) {
    RoleSelectStep = 2;
    OnTap(&N::HideSpeech);
  }
  if (std::exchange(UnlockTwoRole, false)) {
    OnTap(&N::LeadToSecondHero);
    TypeControler& speech = *TypeControler::_instence;
    speech.comfirmButton->clicked.RemoveAll();
    speech.comfirmButton->clicked.Add(this, &N::LeadToSecondHero);
  }
}

// One hero is not enough for the next battle: the first award, on the information tab, is a second.
void N::LeadToSecondHero() {
  HideSpeech();
  LayerControler::_instence->OnButtonChangeLayer(LayerControler::Information, nullptr, true);
  ClickTile(kFirstStage);
  MainSceneGuide::_instence->CloseThisGuide();  // it may point at the fight that he cannot begin
}

// ------------------------------------------------------------------------- gifts without videos
void N::ContinueFreeAds() {
  if (std::exchange(FreeGetLevelReward, 0) == 1) OnTap(&N::ShowFreeGifts);
  if (BuyFreeGetLevelReward == 1) OnTap(&N::ShowFreeAdsOffer);
  if (BuyFreeGetLevelReward == 2) {
    BuyFreeGetLevelReward = 0;
    MainSceneGuide::_instence->StartRoutine(&MainSceneGuide::CloseInfoGuide);
  }
}

void N::ShowFreeGifts() {
  HideSpeech();
  MainSceneGuide& guide = *MainSceneGuide::_instence;
  guide.FreeADSGuide(1);
  guide.nextButton->clicked.RemoveAll();
  guide.StartRoutine(&MainSceneGuide::CloseInfoGuide);
}

void N::ShowFreeAdsOffer() {
  HideSpeech();
  MainSceneGuide::_instence->FreeADSGuide(2);
  BuyFreeADSStepTwo();
}

// ------------------------------------------------------------------------- chapters and digging
// Digging comes last. The chapter lesson's end is due again on every visit of a later chapter, and
// must not take the tap from a lesson that has locked the board.
void N::ContinueLessons() {
  PlayerDataManage& player = Player();
  if (player.ChapterGuide() == 1 && ChapterControl::_instance) OnTap(&N::PointAtChapters);
  if (player.ChapterGuide() == 3) {
    player.SetChapterGuide(4);
    if (ChapterControl::_instance) OnTap(&N::EndChapterGuide);
  }
  if (GuideShovelStep == 1 && !player.NavalGuideShovel()) OnTap(&N::PointAtDigSite);
}

void N::PointAtChapters() {
  HideSpeech();
  MainSceneGuide::_instence->PointToPoint(ChapterControl::_instance->openchapter_button, 0.05f);
}

void N::EndChapterGuide() {
  HideSpeech();
  LayerControler::_instence->OpenAllButton();
  ChapterControl::_instance->Notouch(ChapterControl::kEverything, kFirstChapter);
  if (Compolent::_instance) Compolent::_instance->OpenLayer();
}

void N::PointAtDigSite() {
  HideSpeech();
  MainSceneGuide::_instence->ShowThisGuideShovelMap();
  if (!MainSceneGuide::_instence->IsPointing()) GuideShovelStep = 0;  // another board by now
}

// -------------------------------------------------------------------------------------- escapes
void N::ContinueEscape() {
  if (!IsInBattle() || !Escape()) return;
  if (EscapeGuidance || NavalGuideChallengeStep == 1)
    OnTap(&N::FlyToExit);
  else if (NavalGuideChallengeStep == 2)
    OnTap(&N::FlyBack);
}

// The camera flies to the exit and back, in the first escape with a speech there.
void N::FlyToExit() {
  HideSpeech();
  if (StageDataManage::_instance->_is_game_over) return;
  TypeControler::_instence->mask->Show(true);
  if (EscapeGuidance)
    Escape()->MoveCamera(
        nullptr, [this] { EscapeGuidanceEnd(); }, kLookAtExit);
  else
    Escape()->MoveCamera([this] { ChallengeGuide2(); }, [this] { ChallengeGuide3(); }, 0);
}

void N::FlyBack() {
  Escape()->m_MoveMiddleEndFlag = true;
  HideSpeech();
}
