// Shows on one fight button how hard the battle will be, and the bonus for it: the name slides into
// its window and for each level a pair of wings spreads. NewFightButton tells it what to show.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "engine/time/Tween.h"

class Text;

class DifficultyDisplay : public Component {
 public:
  // set in the template
  Ref<SceneObject> difficultTextMoveObj;     // the strip of names
  std::vector<Ref<Text>> difficultTextList;  // on it, the easiest first
  Ref<Text> fightText, rewardbousText;
  std::vector<Ref<SceneObject>> difficultImage;  // wings: left and right of level 3, of 2, of 1
  FIELDS(difficultTextMoveObj, difficultTextList, fightText, rewardbousText, difficultImage)

  int lastDifficult = 0;  // shown, 0 to 3
  int lastAddNumber = 0;  // its bonus, percent

  void GetText();
  void Show(int difficulty);  // at once
  // Step by step. The button may be hidden meanwhile, so `runner` keeps the change going.
  void Change(int difficulty, Component& runner);
  int Goal() const { return goal_; }  // shown, or about to be

 private:
  Routine ChangeButtonAnim(int difficulty);
  void ButtonDifficultAnim(int level, bool open);
  SceneObject* Wing(int level, int side) const;
  void WriteBonus(int percent);

  RoutineHandle buttonChangeIE;
  TweenHandle counting_;
  int goal_ = 0;
  int wings_ = 0;  // pairs that are open; behind `lastDifficult` while a change runs
};
