// Before an escape the camera flies to the exit and back, and a countdown begins. In the first one
// somebody speaks at the exit; later ones only show where to run.
#pragma once
#include "game/menus/tutorial/Lesson.h"

class EscapeLesson : protected Lesson {
 public:
  // The first escape: 1 speech, 2 speech at the exit, 3 countdown.
  int NavalGuideChallengeStep = -1;
  bool EscapeGuidance = false;  // a later one

  void EscapeGuidanceBegin();
  void Challege321Over();  // the countdown has ended

 protected:
  void StartChallengeGuide();
  void Continue();

 private:
  void FlyToExit();
  void ChallengeGuide2();
  void FlyBack();
  void ChallengeGuide3();
  void EscapeGuidanceEnd();
};
