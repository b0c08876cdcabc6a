// On the information page of a profile that asks for videos before its gifts: their bar, or the
// offer to have them without.
#pragma once
#include "game/menus/tutorial/Lesson.h"

class FreeGiftsLesson : protected Lesson {
 public:
  int FreeGetLevelReward = 0;     // 1 speech
  int BuyFreeGetLevelReward = 0;  // 1 speech, 2 the offer is typed

 protected:
  void BuyFreeADS();
  void FreeADS();
  void Continue();

 private:
  void ShowOffer();
  void BuyFreeADSStepTwo();
};
