// The lessons beside the main line: each is given once, when its subject first comes up.
#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/platform/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/battle/escape/EscapeGameRule.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/menus/LayerControler.h"
#include "game/menus/guard/GuardModeControl.h"
#include "game/menus/tutorial/MainSceneGuide.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/menus/tutorial/TypeControler.h"
#include "game/menus/tutorial/TypeWriter.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/progression/UINoticeControl.h"
#include "game/progression/UINoticePopUp.h"
#include "game/rewards/RewardPopUp.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/stagemap/MapControl.h"
#include "game/store/offers/LimitedOffers.h"

using N = NavalGuideControler;

namespace {
constexpr float kNewCardIsPainted = 1;  // seconds after the chapters have opened by themselves

Image* TapMask() { return TypeControler::_instence->maskButton->Get<Image>(); }
}  // namespace

// -------------------------------------------------------------------------------------- digging
// Without a shovel or without the first tile the lesson could not be finished.
bool N::IsShovelGuideDue() const {
  return is_getshovel && !Player().NavalGuideShovel() && GuideShovelStep == 0 &&
         Player().GetShovelNumber() > 0 && Tile(kFirstStage);
}

void N::StartShovelGuide() {
  if (!RewardPopUp::_instence || RewardPopUp::_instence->IsShowThisLayer()) return;
  if (GuardModeControl::_instance->is_open) return;  // its page would cover what the hand points at
  if (!IsShovelGuideDue()) return;
  for (LimitedOffers* popup : World::All<LimitedOffers>()) popup->ClosePlane();
  UINoticePopUp::_instance->ClosePlane();  // its shovels may have come from there
  UINoticeControl::_instance->ClosePlane();
  GuideShovelStep = 1;  // before the map is entered, or the hand would go to the second stage
  MapControl& map = *MapControl::_instance;
  map.ToMove(1, true);
  LayerControler::_instence->CloseAllButton(true);
  StartRoutine(&N::ShovelGuide);
  map.ControlBeginButtonClick(false, false, false, false);
}

Routine N::ShovelGuide() {
  InTurn(&N::ShovelSpeak, 0.6f);
  co_await Seconds(0.1f);
  LayerControler::_instence->OnButtonChangeLayer(LayerControler::Map, nullptr, false);
}

void N::ShovelSpeak() { Say(Speaker::Sir, "GuideSpeakAdd6"); }

void N::OnShovelButton() {
  if (Player().NavalGuideShovel() || GuideShovelStep != 1) return;
  MainSceneGuide::_instence->ShowThisGuideShovelButton();
  GuideShovelStep = 2;
}

void N::FinishShovel() {
  if (!MainSceneGuide::_instence) return;
  MapControl::_instance->ControlBeginButtonClick(true, true, true, true);
  MainSceneGuide::_instence->CloseThisGuide();
  Player().SetNavalGuideShovel(true);
}

// -------------------------------------------------------------------------------------- escapes
EscapeGameRule* N::Escape() {
  return MonsterManage::_instance ? MonsterManage::_instance->Get<EscapeGameRule>() : nullptr;
}

void N::HideTargetTip() {
  if (const EscapeGameRule* escape = Escape(); escape && escape->m_TargetTip)
    escape->m_TargetTip->Show(false);
}

void N::StartChallengeGuide() {
  if (Player().NavalGuideChallenge()) return;
  Player().SetNavalGuideChallenge(true);
  NavalGuideChallengeStep = 1;
  Say(Speaker::Sir, "GuideSpeak22");
  HideTargetTip();
}

// The camera has reached the exit.
void N::ChallengeGuide2() {
  if (Player().NavalGuideChallenge() && NavalGuideChallengeStep != 1) return;
  NavalGuideChallengeStep = 2;
  HideTargetTip();
  Say(Speaker::SirLowerLeft, "GuideSpeak23");
  FadeTo(TapMask(), 0, 0);  // one sees what he speaks of
}

// It is back.
void N::ChallengeGuide3() {
  if (Player().NavalGuideChallenge() && NavalGuideChallengeStep != 2) return;
  NavalGuideChallengeStep = 3;
  EscapeGuidanceEnd();
}

void N::EscapeGuidanceBegin() {
  EscapeGuidance = true;
  Say(Speaker::Sir, "GuideSpeak24");
}

void N::EscapeGuidanceEnd() {
  HideSpeech();  // the camera waits at the exit for a minute only
  TypeControler::_instence->anim->Play("321");
}

void N::Challege321Over() {
  TapMask()->color = {0, 0, 0, 0.6f};
  TypeControler::_instence->mask->Show(false);
  if (EscapeGameRule* escape = Escape()) escape->ShowTheWay();
}

// ---------------------------------------------------------------------------------- first times
void N::FirstClickBossPoint() {
  if (Player().FirstClickBoss() || ClickBoosStep != 0 || IsTeaching()) return;
  Player().SetFirstClickBoss(true);
  ClickBoosStep = 1;
  SayInPassing(Speaker::Sir, "GuideSpeak33");
}

void N::FirClickBossSirSpeak() {
  if (!Player().FirstClickBoss() || ClickBoosStep != 1) return;
  ClickBoosStep = 2;
  Say(Speaker::Sir, "GuideSpeakAdd7");
}

void N::FirstVectoryBossPoint() {
  if (!Player().FirstVectoryBoss()) StartRoutine(&N::PraiseAfterTheShow);
}

// A boss who ends his chapter falls, and the next chapter opens: nobody talks into that.
Routine N::PraiseAfterTheShow() {
  co_await NextFrame();  // the show begins once the board is laid out
  const bool hasShow = ChapterControl::_instance && ChapterControl::_instance->is_lockanimal;
  InTurn(&N::VectoryBossInvok, hasShow ? kNewCardIsPainted : 0.3f);
}

void N::VectoryBossInvok() {
  Player().SetFirstVectoryBoss(true);
  VectoryBoss = true;
  Say(Speaker::Sir, "GuideSpeak34");
}

void N::FirstClickEndless() {
  if (Player().FirstClickEndless() || IsTeaching()) return;
  Player().SetFirstClickEndless(true);
  ClickEndless = true;
  Say(Speaker::Sir, "GuideSpeak35");
}

void N::HaveTwoRole() {
  if (Player().UnlockOneRole() || !MapControl::_instance) return;
  if (Heroes().GetUnlockRole(0).Count() > 1) {
    Player().SetUnlockOneRole(true);
    MapControl::_instance->MapPlaneClickControl(MapControl::FreeAll, kFirstStage);
    return;
  }
  UnlockTwoRole = true;
  Say(Speaker::Sir, "GuideSpeakAdd8", true);
  MapControl::_instance->MapPlaneClickControl(MapControl::LockAll, kFirstStage);
  if (Settings::Has("music")) return;  // reported once for each installation
  SdkHolder::LogEvent(SdkEventName::Guide_No_Anderson);
  Settings::Set("music", 1);
}

void N::RoselectSpeak() {
  if (Player().RoleSelectionGuide() != 0 || RoleSelectStep != 0) return;
  Player().SetRoleSelectionGuide(1);
  RoleSelectStep = 1;
  Say(Speaker::Sir, "RoleSelectGuideSpeak2");
}

// ------------------------------------------------------------------------- gifts without videos
void N::BuyFreeADS() {
  if (Player().BuyFreeGetLevelReward() || !MainSceneGuide::_instence) return;
  Player().SetFreeGetLevelReward(true);
  Player().SetBuyFreeGetLevelReward(true);
  BuyFreeGetLevelReward = 1;
  Say(Speaker::Narrator, "BuyFreeAds");
}

void N::BuyFreeADSStepTwo() {
  if (BuyFreeGetLevelReward != 1) return;
  BuyFreeGetLevelReward = 2;
  MainSceneGuide& guide = *MainSceneGuide::_instence;
  guide.nextButton->clicked.RemoveAll();
  guide.nextButton->clicked.Add(TypeWriter::_instence.get(), &TypeWriter::CloseTyper);
  TypeWriter::_instence->StartTyper(InformationControler::_instence->playerDes,
                                    GetText("UI", "FreeADPopDes"));
}

void N::FreeADS() {
  if (Player().FreeGetLevelReward() || !MainSceneGuide::_instence) return;
  Player().SetFreeGetLevelReward(true);
  FreeGetLevelReward = 1;
  Say(Speaker::Narrator, "GuideSpeakAdd9B");
}

// ------------------------------------------------------------------------------------- chapters
// The lesson ends with taking the first reward: who has it already could never finish.
void N::ChapterSpeakOne() {
  ChapterDataManager& chapters = *ChapterDataManager::_instance;
  if (chapters.GetLastPassChater() != kFirstChapter) return Player().SetChapterGuide(3);
  if (Player().ChapterGuide() >= 3) return;
  if (chapters.GetChapterRewardByID(kFirstChapter).Contains(1)) return Player().SetChapterGuide(3);
  InTurn(&N::ChapterSpeak);
}

void N::ChapterSpeak() {
  if (Player().ChapterGuide() >= 3 || !ChapterControl::_instance) return;
  Player().SetChapterGuide(1);
  Say(Speaker::Sir, "ChapterGuideSpeak1");
}

void N::ChaperPointGetRewardButton() {
  if (Player().ChapterGuide() != 1 || !ChapterControl::_instance) return;
  ChapterControl& chapters = *ChapterControl::_instance;
  SceneObject* reward = chapters.GetRewardButton(kFirstChapter);
  if (!reward) return;  // closed again at once: the hand stays on their button
  Player().SetChapterGuide(2);
  chapters.Notouch(ChapterControl::kNothing, kFirstChapter);
  chapters.Notouch(ChapterControl::kGiftsOnly, kFirstChapter);
  MainSceneGuide::_instence->PointToPoint(reward, 0.05f);
}

void N::ChaperGetRward() {
  if (Player().ChapterGuide() != 2 || !MainSceneGuide::_instence) return;
  Player().SetChapterGuide(3);
  MainSceneGuide::_instence->CloseThisGuide();
  Say(Speaker::Sir, "ChapterGuideSpeak2");
}
