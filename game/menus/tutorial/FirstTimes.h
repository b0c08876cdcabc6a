// A word to each of these, once: a boss's tile, a beaten boss, a survival tile, the squad screen.
#pragma once
#include "game/menus/tutorial/Lesson.h"

class FirstTimes : protected Lesson {
 public:
  int ClickBoosStep = 0;                           // 1 speech, 2 over
  int RoleSelectStep = 0;                          // 1 speech, 2 over
  bool VectoryBoss = false, ClickEndless = false;  // their speech runs

  void FirClickBossSirSpeak();

 protected:
  void FirstClickBossPoint();
  void FirstVectoryBossPoint();
  void FirstClickEndless();
  void RoselectSpeak();
  void Continue();

 private:
  void VectoryBossInvok();
};
