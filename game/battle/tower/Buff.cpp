#include "game/battle/tower/Buff.h"

#include <cctype>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"

REGISTER(Buff, Component)

namespace {
constexpr const char* kGain = "3AFD57";

struct Look {
  const char *picture, *name;
};
constexpr Look kLooks[] = {{"attack", "Text_DefendAttack"},
                           {"attackSpeed", "Text_DefendAttackSpeed"},
                           {"life", "Text_DefendMaxHP"},
                           {"attackDis", "Text_DefendAttackRange"},
                           {"attackNum", "Text_DefendAttacknum"}};
const Look& LookOf(tower_gain::EnumTowerStrength stat) { return kLooks[static_cast<int>(stat)]; }

std::string Whole(float number) { return Buff::IsCharactor(ToolControler::UnitConversion(number)); }
}  // namespace

void Buff::Show() {
  const std::string picture = tower_gain::PictureOf(type);
  icon->SetSprite(picture);
  backGround->SetSprite(picture + "BackGround");
  const bool isFactor = tower_gain::IsFactor(type);
  if (isFactor) number *= 100;
  AddNumber(isFactor ? 1 : 0);
  object->Show(true);
}

void Buff::AddNumber(float n) {
  const bool isFactor = tower_gain::IsFactor(type);
  number = isFactor ? number * n : number + n;
  showNumber->SetText(ToolControler::TextColor(kGain, Whole(number) + (isFactor ? "%" : "")));
}

std::string Buff::IsCharactor(const std::string& text) {
  const size_t point = text.find('.');
  if (point == text.npos || !std::isalpha(static_cast<unsigned char>(text.back()))) return text;
  return text.substr(0, point) + text.back();
}

bool tower_gain::IsFactor(EnumTowerStrength stat) { return stat <= EnumTowerStrength::HpMax; }

std::string tower_gain::PictureOf(EnumTowerStrength stat) {
  return std::string("UI/Defense/") + LookOf(stat).picture;
}

std::string tower_gain::NameOf(EnumTowerStrength stat) { return GetText("UI", LookOf(stat).name); }

std::string tower_gain::AmountOf(EnumTowerStrength stat, float strength) {
  return IsFactor(stat) ? "x" + Whole(strength * 100) + "%" : "+" + Whole(strength);
}
