#include "game/battle/tower/Buff.h"

#include <cctype>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"

REGISTER(Buff, Component)

void Buff::Show() {
  const TowerGain& gain = TowerGain::Of(type);
  gain.Show(*icon, *backGround);
  const bool isFactor = gain.IsFactor();
  if (isFactor) number *= 100;
  AddNumber(isFactor ? 1 : 0);
  object->Show(true);
}

void Buff::AddNumber(float n) {
  const bool isFactor = TowerGain::Of(type).IsFactor();
  number = isFactor ? number * n : number + n;
  showNumber->SetText(ToolControler::TextColor(
      TowerGain::kNumberColor,
      IsCharactor(ToolControler::UnitConversion(number)) + (isFactor ? "%" : "")));
}

std::string Buff::IsCharactor(const std::string& text) {
  const size_t point = text.find('.');
  if (point == text.npos || !std::isalpha(static_cast<unsigned char>(text.back()))) return text;
  return text.substr(0, point) + text.back();
}
