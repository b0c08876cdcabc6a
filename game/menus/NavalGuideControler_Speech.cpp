// What a speech leads to once it stands complete on the screen.
#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/battle/EscapeGameRule.h"
#include "game/battle/StageDataManage.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/foundation/UIDatamManager.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/menus/Compolent.h"
#include "game/menus/LayerControler.h"
#include "game/menus/MainSceneGuide.h"
#include "game/menus/NavalGuideControler.h"
#include "game/menus/TypeControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapItem.h"

using N = NavalGuideControler;

namespace {
PlayerDataManage& Player() { return *PlayerDataManage::_instance; }
bool InBattle() { return UIDatamManager::_instance->gameState == GameState::Gaming; }
EscapeGameRule* Escape() {
  return MonsterManage::_instance ? MonsterManage::_instance->Get<EscapeGameRule>() : nullptr;
}
void Say(Speaker speaker, const char* key) {
  TypeControler::_instence->ShowSpeak(speaker, GetText("UI", key));
}
}  // namespace

void N::HideSpeech() { TypeControler::_instence->HideAllSpeak(); }

void N::OnTap(void (N::*next)()) {
  TypeControler::_instence->MaskButtonListenerChange([self = Ref<N>(this), next] {
    if (self) (self.get()->*next)();
  });
}

void N::SpeechIsComplete() {
  const int step = Player().NavalGuideStep();
  ContinueMainLine(step);
  ContinueHints();
}

// ----------------------------------------------------------------------------------- main line
void N::ContinueMainLine(int step) {
  struct Rule {
    int step, guideStep;
    void (N::*next)();
  };
  static const Rule rules[] = {{0, 1, &N::SpeakTwo},
                               {0, 2, &N::SpeakThree},
                               {0, 3, &N::OpenGuideTouch},
                               {2, 16, &N::FadeSpeech},
                               {3, 0, &N::SpeakTwoStageTwo},
                               {3, 1, &N::SpeakThreeStageTwo},
                               {4, 0, &N::InMainSceneSpeakTwo},
                               {4, 1, &N::InMainSceneSpeakThree},
                               {4, 2, &N::HideSpeech}};
  for (const Rule& rule : rules)
    if (rule.step == step && rule.guideStep == GuideStep) OnTap(rule.next);
  if (step == 1 && GuideStep == 15 && !UnlockTwoRole) OnTap(&N::PointAtInformation);
  if (step == 3 && GuideStep == 2) {  // the talk is over: here they come
    HideSpeech();
    StartSpawner();
  }
}

void N::SpeakTwo() {
  GuideStep = 2;
  Say(Speaker::PlayerAlarmed, "GuideSpeakAddMain2");
}
void N::SpeakThree() {
  GuideStep = 3;
  Say(Speaker::Sir, "GuideSpeakAddMain3");
}
void N::SpeakTwoStageTwo() {
  GuideStep = 1;
  Say(Speaker::Sir, "GuideSpeakAddMain5");
}
void N::SpeakThreeStageTwo() {
  GuideStep = 2;
  Say(Speaker::Player, "GuideSpeakAddMain6");
}
void N::InMainSceneSpeakTwo() {
  GuideStep = 1;
  Say(Speaker::Sir, "GuideSpeakAddMain8");
}
void N::InMainSceneSpeakThree() {
  GuideStep = 2;
  Say(Speaker::Player, "GuideSpeakAddMain9");
}
void N::FadeSpeech() { TypeControler::_instence->HideAllSpeak(true); }

void N::PointAtInformation() {
  MainSceneGuide::_instence->ShowThisGuideInfo(
      LayerControler::_instence->_buttonIcon[LayerControler::Information]->object);
  HideSpeech();
}

// --------------------------------------------------------------------------------------- hints
void N::ContinueHints() {
  PlayerDataManage& player = Player();
  if (!player.NavalGuideShovel() && GuideShovelStep == 1) OnTap(&N::PointAtDigSite);
  if (player.FirstClickBoss() && !InBattle() && ClickBoosStep == 1) {
    ClickBoosStep = 2;
    OnTap(&N::HideSpeech);
  }
  for (bool* waits : {&VectoryBoss, &ClickEndless})
    if (std::exchange(*waits, false)) OnTap(&N::HideSpeech);
  if (!player.UnlockOneRole() && std::exchange(UnlockTwoRole, false)) {
    OnTap(&N::LeadToSecondHero);
    Button* confirm = TypeControler::_instence->comfirmButton;
    confirm->clicked.RemoveAll();
    confirm->clicked.Add(this, &N::LeadToSecondHero);
    TypeControler::_instence->comfirmText->SetText(GetText("UI", "comfirm"));
  }
  if (player.ChapterGuide() == 1 && !InBattle()) OnTap(&N::PointAtChapters);
  if (player.ChapterGuide() == 3 && !InBattle()) {
    player.SetChapterGuide(4);
    OnTap(&N::EndChapterGuide);
  }
  if (player.RoleSelectionGuide() == 1 && std::exchange(RoleSelectStep, 2) == 1)
    OnTap(&N::HideSpeech);
  if (!InBattle()) return;
  if (EscapeGuidance || NavalGuideChallengeStep == 1)
    OnTap(&N::FlyToExit);
  else if (NavalGuideChallengeStep == 2)
    OnTap(&N::FlyBack);
}

// ------------------------------------------------------------------------------------- escapes
// The camera flies to the exit and back, in the first escape with a speech there; then he may run.
void N::FlyToExit() {
  HideSpeech();
  EscapeGameRule* escape = Escape();
  if (!escape || StageDataManage::_instance->_is_game_over) return;
  TypeControler::_instence->mask->Show(true);
  escape->MoveCamera([this] { ChallengeGuide2(); }, [this] { CountDown(); },
                     EscapeGuidance ? 1 : 0);
}

void N::ChallengeGuide2() {
  if (EscapeGuidance) return;
  NavalGuideChallengeStep = 2;
  Say(Speaker::SirLowerLeft, "GuideSpeak23");
  FadeTo(TypeControler::_instence->maskButton->Get<Image>(), 0, 0);  // one sees the exit
}

void N::FlyBack() {
  HideSpeech();
  Escape()->m_MoveMiddleEndFlag = true;
}

void N::CountDown() {
  HideSpeech();
  NavalGuideChallengeStep = 3;
  TypeControler::_instence->Get<Animator>()->Play("321");
  CallLaterReal(&N::Challege321Over, 2.1f);
}

void N::Challege321Over() {
  TypeControler::_instence->mask->Show(false);
  if (EscapeGameRule* escape = Escape()) escape->ShowTheWay();
}

void N::PointAtDigSite() {
  HideSpeech();
  MainSceneGuide::_instence->ShowThisGuideShovelMap();
}

// One hero is not enough for the next battle: the first award, on the information tab, is a second.
void N::LeadToSecondHero() {
  HideSpeech();
  LayerControler::_instence->OnButtonChangeLayer(LayerControler::Information, nullptr, true);
  if (SceneObject* tile = MapGeneration::_instance->GetFristMap(1001))
    tile->Get<MapItem>()->Click();
  MainSceneGuide::_instence
      ->CloseThisGuide();  // it may still point at the fight that he cannot begin
}

void N::PointAtChapters() {
  HideSpeech();
  MainSceneGuide::_instence->PointToPoint(ChapterControl::_instance->openchapter_button, 0.05f);
}

void N::EndChapterGuide() {
  HideSpeech();
  LayerControler::_instence->OpenAllButton();
  ChapterControl::_instance->Notouch(3, 1001);
  if (Compolent::_instance) Compolent::_instance->OpenLayer();
}
