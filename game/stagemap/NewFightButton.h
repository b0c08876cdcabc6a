// The difficulty on the menu's two fight buttons: the map's, and the one where the squad is chosen.
// Each shows its own, 0 (easy) to 3. What a tap on them does is the business of their screens.
#pragma once
#include "engine/object/Component.h"

class DifficultyDisplay;

class NewFightButton : public Component {
 public:
  static inline Ref<NewFightButton> _instence;

  // set in the scene file
  Ref<SceneObject> thisObj;  // the map's button
  Ref<DifficultyDisplay> onMap, inChoose;
  FIELDS(thisObj, onMap, inChoose)

  void Created() override { _instence = this; }
  void Started() override;
  void GetText();

  void SetMapButton(bool show) { thisObj->Show(show); }
  void SetButton(int difficulty);        // the map's, at once
  void ChangeMapSelect(int difficulty);  // step by step

  void SetButtonInChoose(int difficulty);  // the squad's, at once
  void ChangeInSelect(int difficulty);     // step by step

  static int Bonus(int difficulty);  // percent more loot
};
