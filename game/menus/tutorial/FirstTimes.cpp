#include "game/menus/tutorial/FirstTimes.h"

#include <utility>

#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/menus/tutorial/TypeControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/ChapterControl.h"

namespace {
constexpr float kNewCardIsPainted = 1;  // seconds after the chapters have opened by themselves
}

void FirstTimes::FirstClickBossPoint() {
  if (Player().FirstClickBoss() || ClickBoosStep != 0 || NavalGuideControler::IsTeaching()) return;
  Player().SetFirstClickBoss(true);
  ClickBoosStep = 1;
  Say(Speaker::Sir, "GuideSpeak33");
}

void FirstTimes::FirClickBossSirSpeak() {
  if (!Player().FirstClickBoss() || ClickBoosStep != 1) return;
  ClickBoosStep = 2;
  Say(Speaker::Sir, "GuideSpeakAdd7");
}

// A boss who ends his chapter falls, and the next chapter opens: nobody talks into that.
void FirstTimes::FirstVectoryBossPoint() {
  if (Player().FirstVectoryBoss()) return;
  const auto praise = [this] {
    const bool hasShow = ChapterControl::_instance && ChapterControl::_instance->is_lockanimal;
    InTurn([this] { VectoryBossInvok(); }, hasShow ? kNewCardIsPainted : kBreath);
  };
  Later(praise, 0);  // the show begins once the board is laid out
}

void FirstTimes::VectoryBossInvok() {
  Player().SetFirstVectoryBoss(true);
  VectoryBoss = true;
  Say(Speaker::Sir, "GuideSpeak34");
}

void FirstTimes::FirstClickEndless() {
  if (Player().FirstClickEndless() || NavalGuideControler::IsTeaching()) return;
  Player().SetFirstClickEndless(true);
  ClickEndless = true;
  Say(Speaker::Sir, "GuideSpeak35");
}

void FirstTimes::RoselectSpeak() {
  if (Player().RoleSelectionGuide() != 0 || RoleSelectStep != 0) return;
  Player().SetRoleSelectionGuide(1);
  RoleSelectStep = 1;
  Say(Speaker::Sir, "RoleSelectGuideSpeak2");
}

void FirstTimes::Continue() {
  if (ClickBoosStep == 1 && !IsInBattle()) {
    OnTap(HideSpeech);
    ClickBoosStep = 2;
  }
  if (std::exchange(VectoryBoss, false)) OnTap(HideSpeech);
  if (std::exchange(ClickEndless, false)) OnTap(HideSpeech);
  if (RoleSelectStep == 1) {
    RoleSelectStep = 2;
    OnTap(HideSpeech);
  }
}
