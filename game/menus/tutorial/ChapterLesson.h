// The first chapter's gifts: the chapter button, the first reward. How far he is, is in the
// profile: 1 hand at the button, 2 hand at the reward, 3 its last speech is due, 4 over.
#pragma once
#include "game/menus/tutorial/Lesson.h"

class ChapterLesson : protected Lesson {
 protected:
  void ChapterSpeakOne();
  void ChaperPointGetRewardButton();
  void ChaperGetRward();
  void Continue();
};
