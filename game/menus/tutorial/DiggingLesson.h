// Once the player has shovels: the first tile, its dig button, a dig.
#pragma once
#include "game/menus/tutorial/Lesson.h"

class DiggingLesson : protected Lesson {
 public:
  bool is_getshovel = false;  // there are shovels to explain
  int GuideShovelStep = 0;    // 1 speech and hand at the tile, 2 hand at the button

 protected:
  void ShovelsCome();
  void OnShovelButton();
  void FinishShovel();
  void Continue();
  bool IsDigging() const;

 private:
  bool IsDue() const;
  void StartShovelGuide();
  void PointAtDigSite();
};
