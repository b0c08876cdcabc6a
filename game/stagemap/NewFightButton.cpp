#include "game/stagemap/NewFightButton.h"

#include "game/foundation/tables/ReadTextConfig.h"
#include "game/stagemap/DifficultyDisplay.h"

REGISTER(NewFightButton, Component)

void NewFightButton::Started() {
  const int asked = onMap->Goal();  // the board starts first, and has chosen a tile
  GetText();
  SetButton(0);
  ChangeMapSelect(asked);
  ReadTextConfig::languageChanged.Add(this, &NewFightButton::GetText);
}

void NewFightButton::GetText() {
  onMap->GetText();
  inChoose->GetText();
}

void NewFightButton::SetButton(int difficulty) { onMap->Show(difficulty); }
void NewFightButton::ChangeMapSelect(int difficulty) { onMap->Change(difficulty, *this); }
void NewFightButton::SetButtonInChoose(int difficulty) { inChoose->Show(difficulty); }
void NewFightButton::ChangeInSelect(int difficulty) { inChoose->Change(difficulty, *this); }

int NewFightButton::Bonus(int difficulty) {
  constexpr int kBonus[] = {0, 10, 30, 50};
  return difficulty >= 0 && difficulty < std::ssize(kBonus) ? kBonus[difficulty] : 0;
}
