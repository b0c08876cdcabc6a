// What stands behind one of the menu's five tabs. The shell asks it when the tab is entered and
// left, and every frame whether it has news.
#pragma once
#include "engine/object/Component.h"

class TabPage : public Component {
 public:
  virtual void EnterTab(int from) {}  // also when the tab shown is tapped again
  virtual void LeaveTab() {}
  virtual bool HasNews() { return false; }  // the red badge
};
