// A game that stays open gets its new day as a start does: when the menu opens, or while it lies
// open and nobody touches anything. Then the menu opens anew, so that no page shows yesterday's.
// It does so too for a window that was made tall, or is tall no more.
// Before the day takes his finished tasks away they are paid: at a start he had the time to do it.
#pragma once
#include "engine/object/Component.h"

class NewDay : public Component {
 public:
  static inline Ref<NewDay> _instance;
  bool hasBegun = false;  // with this opening of the menu

  void Created() override;
  void Update() override;
  static void PayForTasks();  // others will come in their place

 private:
  static void TellPay();
  static void OpenMenuAnew(bool asAtAStart);
  float freeFor_ = 0;  // seconds
};
