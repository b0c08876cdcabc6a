#include "game/menus/tutorial/EscapeLesson.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/escape/EscapeGameRule.h"
#include "game/menus/tutorial/TypeControler.h"
#include "game/profile/PlayerDataManage.h"

namespace {
constexpr float kLookAtExit = 1;  // seconds, where nobody speaks there

EscapeGameRule* Escape() {  // none in other battles
  return MonsterManage::_instance ? MonsterManage::_instance->Get<EscapeGameRule>() : nullptr;
}

void HideTargetTip() {
  if (const EscapeGameRule* escape = Escape(); escape && escape->m_TargetTip)
    escape->m_TargetTip->Show(false);
}

Image* TapMask() { return TypeControler::_instence->maskButton->Get<Image>(); }
}  // namespace

void EscapeLesson::StartChallengeGuide() {
  if (Player().NavalGuideChallenge()) return;
  Player().SetNavalGuideChallenge(true);
  NavalGuideChallengeStep = 1;
  Say(Speaker::Sir, "GuideSpeak22");
  HideTargetTip();
}

void EscapeLesson::EscapeGuidanceBegin() {
  EscapeGuidance = true;
  Say(Speaker::Sir, "GuideSpeak24");
}

void EscapeLesson::Continue() {
  if (!IsInBattle() || !Escape()) return;
  if (EscapeGuidance || NavalGuideChallengeStep == 1)
    OnTap([this] { FlyToExit(); });
  else if (NavalGuideChallengeStep == 2)
    OnTap([this] { FlyBack(); });
}

void EscapeLesson::FlyToExit() {
  HideSpeech();
  if (StageDataManage::_instance->_is_game_over) return;
  TypeControler::_instence->mask->Show(true);
  if (EscapeGuidance)
    Escape()->MoveCamera(
        nullptr, [this] { EscapeGuidanceEnd(); }, kLookAtExit);
  else
    Escape()->MoveCamera([this] { ChallengeGuide2(); }, [this] { ChallengeGuide3(); }, 0);
}

// The camera has reached the exit.
void EscapeLesson::ChallengeGuide2() {
  if (Player().NavalGuideChallenge() && NavalGuideChallengeStep != 1) return;
  NavalGuideChallengeStep = 2;
  HideTargetTip();
  Say(Speaker::SirLowerLeft, "GuideSpeak23");
  FadeTo(TapMask(), 0, 0);  // one sees what he speaks of
}

void EscapeLesson::FlyBack() {
  Escape()->m_MoveMiddleEndFlag = true;
  HideSpeech();
}

// It is back.
void EscapeLesson::ChallengeGuide3() {
  if (Player().NavalGuideChallenge() && NavalGuideChallengeStep != 2) return;
  NavalGuideChallengeStep = 3;
  EscapeGuidanceEnd();
}

void EscapeLesson::EscapeGuidanceEnd() {
  HideSpeech();  // the camera waits at the exit for a minute only
  TypeControler::_instence->anim->Play("321");
}

void EscapeLesson::Challege321Over() {
  TapMask()->color = {0, 0, 0, 0.6f};
  TypeControler::_instence->mask->Show(false);
  if (EscapeGameRule* escape = Escape()) escape->ShowTheWay();
}
