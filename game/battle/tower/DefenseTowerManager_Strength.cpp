// What makes the tower stronger: cards, the picks at the start of a run, and scroll offers.
#include <algorithm>
#include <cmath>

#include "engine/object/Numbers.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/battle/tower/GuardPropertyText.h"
#include "game/battle/tower/UIGoInitStrengthTower.h"
#include "game/battle/tower/UITowerScrollControl.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/store/AdGiftDataManager.h"

using enum DefenseStaticHelper::EnumTowerStrength;
using Gain = DefenseStaticHelper::EnumEffectStrength;

namespace {

constexpr float kEffectSize = 30;

}  // namespace

// All but its life, which every source raises in its own way.
void DefenseTowerManager::Grow(EnumTowerStrength stat, double by) {
  if (stat == ValueAttack) currAttackValue *= by;
  if (stat == SpeedAttack) currAttackSpeed = std::max(currAttackSpeed / by, 0.);
  if (stat == ScopeAttack) currAttackDis += by;
  if (stat == ScopeAttack) UpdateTowerScope();
  if (stat == NumberAttack) currAttackMaxTargetCount += static_cast<int>(std::lrint(by));
  if (GuardPropertyText* gains = GuardPropertyText::_instance)
    gains->ShowPropertyText(stat, static_cast<float>(by));
}

// ------------------------------------------------------------------------------------------ cards
void DefenseTowerManager::StrengthAttackValue(double radio) { Grow(ValueAttack, radio + 1); }
void DefenseTowerManager::StrengthAttackSpeed(double radio) { Grow(SpeedAttack, radio + 1); }
void DefenseTowerManager::StrengthAttackScope(double radio) { Grow(ScopeAttack, radio); }
void DefenseTowerManager::StrengthAttackNum(int num) { Grow(NumberAttack, num); }

void DefenseTowerManager::StrengthHp(double radio) {
  currHp += currHpMax * radio;
  currHpMax *= radio + 1;
  currHp = std::min(currHp, currHpMax);
  Grow(HpMax, radio + 1);
}

// ---------------------------------------------------------------------------------- opening picks
void DefenseTowerManager::SetInitStrength() {
  DefenseStaticHelper::ScollRemainTimes = TowerRules().TimesScrollTotal;
  const int cardsEvery = TowerRules().TimesUIStrengthShow + 1;
  const int missed = cardsEvery == 0 ? 0 : DefenseStaticHelper::currLayer / cardsEvery;
  UIGoInitStrengthTower* picks = UIGoInitStrengthTower::_instance;
  if (missed < 1 || !picks) return;
  picks->ResetToggle();
  for (EnumTowerStrength stat : {ValueAttack, SpeedAttack, HpMax, ScopeAttack, NumberAttack})
    picks->SetItemData(stat, InitStrengthOf(stat, missed));
  picks->OpenLayer();
  DefenseStaticHelper::PauseGame();
}

float DefenseTowerManager::InitStrengthOf(EnumTowerStrength stat, int times) {
  constexpr int kCards[] = {100202, 100102, 100402, 100302, 100502};  // by stat
  const DataStruct::DefenseStrengthData* card =
      DefenseStaticHelper::CardOf(kCards[static_cast<int>(stat)]);
  if (!card) return stat == ScopeAttack || stat == NumberAttack ? 0 : 1;
  const auto grown = [times](double share) {
    return std::pow(static_cast<float>(share) + 1, static_cast<float>(times));
  };
  const auto added = [times](double amount) {
    return NearestEven(static_cast<float>(amount)) * static_cast<float>(times);
  };
  switch (stat) {
    case ValueAttack:
      return grown(card->ValueAttack);
    case SpeedAttack:
      return grown(card->SpeedAttack);
    case HpMax:
      return grown(card->Hp);
    case ScopeAttack:
      return added(card->ScopeAttack);
    case NumberAttack:
      return added(card->AttackNumber);
  }
  return 0;
}

void DefenseTowerManager::SetRealTowerStrength(EnumTowerStrength stat, float valueStregth) {
  if (stat == HpMax) currHp = currHpMax = currHpMax * valueStregth;
  Grow(stat, valueStregth);
  PlayEffect(stat);
}

// ---------------------------------------------------------------------------------- scroll offers
void DefenseTowerManager::CheckScrollAddProp() {
  UITowerScrollControl* offer = UITowerScrollControl::_instance;
  if (!offer || DefenseStaticHelper::ScollRemainTimes <= 0) return;
  if (!SdkHolder::IsHaveAdFill() || !SdkHolder::IsTowerDefenseScrollPropAd())
    return offer->OpenScroll(false);
  const int climbed = DefenseStaticHelper::GetDefenResult();
  if (climbed <= 1) return;
  const int every = AdGiftDataManager::_instence->IsBuyAdGift() ? TowerRules().LayerScrollNoAdShow
                                                                : TowerRules().LayerScrollAdShow;
  offer->OpenScroll(every != 0 && climbed % every == 0);
}

void DefenseTowerManager::SetRealScollAddTowerStrength(EnumTowerStrength stat, float valueStregth) {
  if (stat == HpMax)
    currHp += currHpMax * (valueStregth - 1);
  else
    Grow(stat, valueStregth);
  PlayEffect(stat);
}

void DefenseTowerManager::PlayEffect(EnumTowerStrength stat) {
  const auto show = [this](Gain gain) {
    DefenseStaticHelper::SetTowerOrSoliderEffect(gain, object, transPointEffect->Position(),
                                                 kEffectSize);
  };
  if (stat == ValueAttack) show(Gain::ValueAttack);
  if (stat == SpeedAttack) show(Gain::SpeedAttack);
  if (stat == HpMax) show(Gain::Hp);
  if (stat == NumberAttack) show(Gain::AttackNumber);
}
