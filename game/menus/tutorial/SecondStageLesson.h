// The hand that leads into the second stage: to its tile, then to the fight button. Who has one
// hero only is sent for another first.
#pragma once
#include "game/menus/tutorial/Lesson.h"

class SecondStageLesson : protected Lesson {
 public:
  int BeginTwoStageStep = 0;   // hand 1 at tile 1002, 2 at the fight button
  bool UnlockTwoRole = false;  // the speech to a lone hero runs

 protected:
  void OnClickTwoStage();
  void BeginTwoStageOne();
  void BeginTwoStageTwo();
  void ClickBeginTwoStageTwo();
  void HaveTwoRole();
  void Continue();

 private:
  void InvokeBeginTwoStageOne();
  static void LeadToSecondHero();
};
