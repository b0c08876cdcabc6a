// Shows on a fight key how hard the battle will be, and the bonus for it: the name slides into its
// window and for each level a pair of wings spreads. One is on the map, one where the squad is
// chosen.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class Text;

class NewFightButton : public Component {
 public:
  // set in the scene file
  Ref<SceneObject> difficultTextMoveObj;  // the strip of names
  Ref<Text> rewardbousText;
  std::vector<Ref<SceneObject>> difficultImage;  // left and right of level 3, of 2, of 1
  FIELDS(difficultTextMoveObj, rewardbousText, difficultImage)

  int lastDifficult = 0;  // shown now

  void Started() override;
  void SetButton(int difficulty);        // at once
  void ChangeMapSelect(int difficulty);  // step by step
  static int Bonus(int difficulty);      // percent

 private:
  Routine ChangeButtonAnim(int difficulty);
  void ButtonDifficultAnim(int level, bool open, float seconds);
  void WriteBonus(float percent);
  RoutineHandle buttonChangeIE;
  int goal_ = 0;  // what it is changing to
};
