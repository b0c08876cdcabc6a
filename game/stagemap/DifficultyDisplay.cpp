/*
 * Shows the chosen difficulty on the fight button: a strip of names that slides to the right one,
 * a pair of wings for each level above the lowest, and the reward bonus. Show jumps straight to a
 * difficulty and cancels running changes, while Change animates towards it. Both work from the
 * same record of the last difficulty, the bonus and the number of open wing pairs.
 */
#include "game/stagemap/DifficultyDisplay.h"

#include <fmt/format.h>

#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/stagemap/NewFightButton.h"

REGISTER(DifficultyDisplay, Component)

namespace {

constexpr int kHardest = 3;
constexpr const char* kNames[] = {"FightEasy", "FightNormal", "FightHard", "FightGandmaster"};
constexpr float kStrip[] = {61, 29, -4, -36};  // its height for each name
constexpr float kStep = 0.2f;                  // seconds from one level to the next
constexpr float kCounts = 0.4f;                // seconds, however far

bool IsKnown(int difficulty) { return difficulty >= 0 && difficulty <= kHardest; }

// Levels run from 1 to 3, as difficulty 0 has no wings. Closed wings share one place; level 2 on
// side 0 moves from -120 to -166.
float WingX(int level, int side, bool open) {
  constexpr float kClosed[] = {-120, 140};
  constexpr float kOpen[kHardest][2] = {{-149, 167}, {-166, 184}, {-181, 199}};
  return open ? kOpen[level - 1][side] : kClosed[side];
}

}  // namespace

void DifficultyDisplay::GetText() {
  fightText->SetText(::GetText("UI", "Fight"));
  for (int i = 0; i <= kHardest; i++) difficultTextList[i]->SetText(::GetText("UI", kNames[i]));
  WriteBonus(IsKnown(lastDifficult) ? lastAddNumber : 0);
}

void DifficultyDisplay::WriteBonus(int percent) {
  rewardbousText->object->Parent()->Show(percent > 0);
  rewardbousText->SetText(::GetText("UI", "Reward") + " " +
                          ToolControler::TextColor("90FF08", fmt::format("+{}%", percent)));
}

// The list starts with the hardest level, two wings each: level 3 has entries 0 and 1, level 1 has
// 4 and 5.
SceneObject* DifficultyDisplay::Wing(int level, int side) const {
  return difficultImage[(kHardest - level) * 2 + side];
}

void DifficultyDisplay::Show(int difficulty) {
  buttonChangeIE.Stop();
  counting_.Stop();
  goal_ = lastDifficult = difficulty;
  if (!IsKnown(difficulty)) return WriteBonus(0);
  // A tween still running would carry the strip away from the place set next.
  StopTweens(difficultTextMoveObj);
  difficultTextMoveObj->SetLocalPosition({0, kStrip[difficulty], 0});
  wings_ = difficulty;
  for (int level = 1; level <= kHardest; level++)
    for (int side : {0, 1}) {
      SceneObject* wing = Wing(level, side);
      StopTweens(wing);
      wing->SetLocalPosition({WingX(level, side, level <= wings_), wing->LocalPosition().y, 0});
    }
  lastAddNumber = NewFightButton::Bonus(difficulty);
  WriteBonus(lastAddNumber);
}

void DifficultyDisplay::Change(int difficulty, Component& runner) {
  // lastDifficult changes only after the routine's first wait, so goal_ is checked too. Going from
  // 1 to 2 and quickly back to 1 must still cancel the pending change.
  if (difficulty == lastDifficult && difficulty == goal_) return;
  goal_ = difficulty;
  buttonChangeIE.Stop();
  buttonChangeIE = runner.StartRoutine(ChangeButtonAnim(difficulty));
}

Routine DifficultyDisplay::ChangeButtonAnim(int difficulty) {
  co_await Seconds(kStep);
  // The distance is taken before lastDifficult is overwritten.
  const int steps = std::abs(difficulty - lastDifficult), bonus = NewFightButton::Bonus(difficulty);
  lastDifficult = difficulty;
  counting_.Stop();
  counting_ = CountTo(this, static_cast<float>(lastAddNumber), static_cast<float>(bonus), kCounts,
                      [this](float now) { WriteBonus(static_cast<int>(now)); });
  if (!IsKnown(difficulty)) co_return;
  lastAddNumber = bonus;
  if (steps > 0)
    MoveYTo(difficultTextMoveObj, kStrip[difficulty], kStep * static_cast<float>(steps));
  // One pair per step: from 1 to 3 opens 2, then 3; from 3 to 1 closes 3, then 2. wings_ is
  // updated before the wait, so a routine stopped there leaves a correct count for the next.
  while (wings_ != difficulty) {
    const bool opens = wings_ < difficulty;
    ButtonDifficultAnim(opens ? wings_ + 1 : wings_, opens);
    wings_ += opens ? 1 : -1;
    co_await Seconds(kStep);
  }
}

void DifficultyDisplay::ButtonDifficultAnim(int level, bool open) {
  for (int side : {0, 1}) MoveXTo(Wing(level, side), WingX(level, side, open), kStep);
}
