#include "game/stagemap/NewFightButton.h"

#include <algorithm>

#include "engine/time/Tween.h"
#include "engine/ui/Text.h"
#include "game/foundation/ReadTextConfig.h"

REGISTER(NewFightButton, Component)

namespace {
constexpr float kStrip[] = {61, 29, -4, -36};  // its height for each name
constexpr int kBonus[] = {0, 10, 30, 50};
constexpr float kClosed[] = {-120, 140};
constexpr float kOpen[3][2] = {{-149, 167}, {-166, 184}, {-181, 199}};
}  // namespace

void NewFightButton::Started() {
  SetButton(goal_);  // the map may have asked already
  ReadTextConfig::languageChanged.Add(
      this, [this] { WriteBonus(static_cast<float>(Bonus(lastDifficult))); });
}

int NewFightButton::Bonus(int difficulty) { return kBonus[std::clamp(difficulty, 0, 3)]; }

void NewFightButton::WriteBonus(float percent) {
  rewardbousText->SetText(GetText("UI", "Reward") + " <color=#90FF08>+" +
                          std::to_string(static_cast<int>(percent)) + "%</color>");
}

void NewFightButton::ButtonDifficultAnim(int level, bool open, float seconds) {
  for (int side : {0, 1}) {
    SceneObject* wing = difficultImage[(3 - level) * 2 + side];
    const float x = open ? kOpen[level - 1][side] : kClosed[side];
    if (seconds > 0)
      MoveXTo(wing, x, seconds);
    else
      wing->SetLocalPosition({x, wing->LocalPosition().y, 0});
  }
}

void NewFightButton::SetButton(int difficulty) {
  buttonChangeIE.Stop();
  goal_ = lastDifficult = std::clamp(difficulty, 0, 3);
  difficultTextMoveObj->SetLocalPosition({0, kStrip[lastDifficult], 0});
  for (int level = 1; level <= 3; level++) ButtonDifficultAnim(level, level <= lastDifficult, 0);
  WriteBonus(static_cast<float>(Bonus(lastDifficult)));
}

void NewFightButton::ChangeMapSelect(int difficulty) {
  if (difficulty == (buttonChangeIE.IsRunning() ? goal_ : lastDifficult))
    return;  // hidden keys stop halfway
  goal_ = std::clamp(difficulty, 0, 3);
  buttonChangeIE.Stop();
  buttonChangeIE = StartRoutine(&NewFightButton::ChangeButtonAnim, goal_);
}

Routine NewFightButton::ChangeButtonAnim(int difficulty) {
  co_await Seconds(0.2f);
  const int before = lastDifficult, step = difficulty > before ? 1 : -1;
  MoveYTo(difficultTextMoveObj, kStrip[difficulty],
          0.2f * static_cast<float>(std::abs(difficulty - before)));
  CountTo(this, static_cast<float>(Bonus(before)), static_cast<float>(Bonus(difficulty)), 0.4f,
          [this](float percent) { WriteBonus(percent); });
  for (int level = before; level != difficulty; level += step) {
    ButtonDifficultAnim(step > 0 ? level + 1 : level, step > 0, 0.2f);
    co_await Seconds(0.2f);
  }
  for (int level = 1; level <= 3; level++)
    ButtonDifficultAnim(level, level <= difficulty, 0.2f);  // a change broken off may have left one
  lastDifficult = difficulty;
}
