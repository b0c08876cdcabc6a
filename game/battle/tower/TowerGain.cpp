#include "game/battle/tower/TowerGain.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "engine/ui/Image.h"
#include "game/battle/tower/Buff.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"

namespace {

using Stat = EnumTowerStrength;
using Burst = EnumEffectStrength;
using Card = TowerGain::Card;
using Guard = DefenseTowerManager;
using Rules = DataStruct::DefenseBaseProp;

template <auto column>
double In(const Card& card) {
  return card.*column;
}

// A card shows the first one that it has. Machines know these by their place: new ones come last.
constexpr TowerGain kGains[] = {
    {In<&Card::ValueAttack>, TowerGain::Share, "Text_DefendAttack", Burst::ValueAttack,
     Stat::ValueAttack, "attack", &Guard::StrengthAttackValue, 100202,
     &Rules::listValueAttackLimit},
    {In<&Card::SpeedAttack>, TowerGain::Share, "Text_DefendAttackSpeed", Burst::SpeedAttack,
     Stat::SpeedAttack, "attackSpeed", &Guard::StrengthAttackSpeed, 100102,
     &Rules::listSpeedAttackLimit},
    {In<&Card::Hp>, TowerGain::Share, "Text_DefendMaxHP", Burst::Hp, Stat::HpMax, "life",
     &Guard::StrengthHp, 100402, &Rules::listHpLimit},
    {In<&Card::SpeedMove>, TowerGain::Share, "Text_DefendMoveSpeed", Burst::SpeedMove},
    {In<&Card::ScopeAttack>, TowerGain::Amount, "Text_DefendAttackRange", std::nullopt,
     Stat::ScopeAttack, "attackDis", &Guard::StrengthAttackScope, 100302, &Rules::listScopeLimit},
    {In<&Card::TimeContinue>, TowerGain::Seconds, "Text_DefendTime", Burst::TimeContinue},
    {In<&Card::AttackNumber>, TowerGain::Amount, "Text_DefendAttacknum", Burst::AttackNumber,
     Stat::NumberAttack, "attackNum", &Guard::StrengthAttackNum, 100502, &Rules::listNumberLimit},
};

constexpr bool IsWhole(const TowerGain& gain) {
  if (!gain.column || !gain.name) return false;
  if (!gain.stat) return !gain.picture && !gain.raise;
  return gain.picture && gain.raise && std::ranges::count(kGains, gain.stat, &TowerGain::stat) == 1;
}
static_assert(std::ranges::all_of(kGains, IsWhole),
              "a gain lacks its column or name; or one of the tower has no picture, no rule, or "
              "the stat of another");

std::string Whole(float number) { return Buff::IsCharactor(ToolControler::UnitConversion(number)); }

}  // namespace

std::span<const TowerGain> TowerGain::All() { return kGains; }

const TowerGain& TowerGain::Of(EnumTowerStrength stat) {
  const auto row = std::ranges::find(kGains, stat, &TowerGain::stat);
  if (row == std::end(kGains))
    throw std::out_of_range(fmt::format("TowerGain.cpp has no row for gain {}", int(stat)));
  return *row;
}

std::string TowerGain::Name() const { return GetText("UI", name); }

std::string TowerGain::Reads(float strength) const {
  return IsFactor() ? "x" + Whole(strength * 100) + "%" : "+" + Whole(strength);
}

std::string TowerGain::Picture() const { return std::string("UI/Defense/") + picture; }

void TowerGain::Show(Image& icon, Image& plate) const {
  icon.SetSprite(Picture());
  plate.SetSprite(Picture() + "BackGround");
}
