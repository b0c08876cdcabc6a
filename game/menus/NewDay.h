// A game that stays open gets its new day as a start does: when the menu opens, or while it lies
// open and nothing is going on there. Then the menu opens anew, so that no page shows yesterday's.
// It does so too for a window that was made tall, or is tall no more.
#pragma once
#include "engine/object/Component.h"

class NewDay : public Component {
 public:
  static inline Ref<NewDay> _instance;
  bool hasBegun = false;  // with this opening of the menu

  void Created() override;
  void Update() override;

 private:
  static bool IsMenuFree();
  static void OpenMenuAnew(bool asAtAStart);
  float freeFor_ = 0;  // seconds
};
