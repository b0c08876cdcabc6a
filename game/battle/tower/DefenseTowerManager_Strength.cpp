// What makes the tower stronger: cards, the picks at the start of a run, and scroll offers.
#include <algorithm>
#include <cmath>

#include "engine/object/Numbers.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/battle/tower/GuardPropertyText.h"
#include "game/battle/tower/UIGoInitStrengthTower.h"
#include "game/battle/tower/UITowerScrollControl.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/services/SdkHolder.h"
#include "game/store/AdGiftDataManager.h"

using enum EnumTowerStrength;

namespace {

constexpr float kEffectSize = 14;
// A run that goes on farther up finds the tower as strong beside the dead as a new one is here.
constexpr int kKeepsUpFrom = 10;

// Cards name a share on top of 1, picks and offers the factor.
double ShareOf(const TowerGain& gain, float strength) {
  return gain.IsFactor() ? double{strength} - 1 : strength;
}

}  // namespace

// ------------------------------------------------------------------------------------------ cards
void DefenseTowerManager::StrengthAttackValue(double radio) { currAttackValue *= radio + 1; }

void DefenseTowerManager::StrengthAttackSpeed(double radio) {
  currAttackSpeed = std::max(currAttackSpeed / (radio + 1), 0.);
}

void DefenseTowerManager::StrengthHp(double radio) {
  currHp += currHpMax * radio;
  currHpMax *= radio + 1;
  currHp = std::min(currHp, currHpMax);
}

void DefenseTowerManager::StrengthAttackScope(double radio) {
  currAttackDis += radio;
  UpdateTowerScope();
}

void DefenseTowerManager::StrengthAttackNum(double num) {
  currAttackMaxTargetCount += static_cast<int>(std::lrint(num));
}

void DefenseTowerManager::Raise(const TowerGain& gain, double by) {
  (this->*gain.raise)(by);
  if (GuardPropertyText* gains = GuardPropertyText::_instance)
    gains->ShowPropertyText(*gain.stat, static_cast<float>(gain.IsFactor() ? by + 1 : by));
}

// ---------------------------------------------------------------------------------- opening picks
void DefenseTowerManager::SetInitStrength() {
  DefenseStaticHelper::ScollRemainTimes = TowerRules().TimesScrollTotal;
  const int layer = DefenseStaticHelper::currLayer;
  const double asTheDead = std::pow(TowerRules().RadioLayer, std::max(layer - kKeepsUpFrom, 0));
  currAttackValue *= asTheDead;
  currHp = currHpMax *= asTheDead;
  UIGoInitStrengthTower* picks = UIGoInitStrengthTower::_instance;
  if (layer <= TowerRules().TimesUIStrengthShow || !picks) return;
  picks->ResetToggle();
  for (const TowerGain& gain : TowerGain::All())
    if (gain.pick) picks->SetItemData(*gain.stat, InitStrengthOf(*gain.stat));
  picks->OpenLayer();
}

float DefenseTowerManager::InitStrengthOf(EnumTowerStrength stat) {
  const TowerGain& gain = TowerGain::Of(stat);
  const DataStruct::DefenseStrengthData* card = DefenseStaticHelper::CardOf(gain.pick);
  const float one = card ? static_cast<float>(gain.column(*card)) : 0;
  return gain.IsFactor() ? one + 1 : NearestEven(one);
}

void DefenseTowerManager::SetRealTowerStrength(EnumTowerStrength stat, float valueStregth) {
  const TowerGain& gain = TowerGain::Of(stat);
  Raise(gain, ShareOf(gain, valueStregth));
  if (stat == HpMax) currHp = currHpMax;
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
  const int every = OwnsNoAds() ? TowerRules().LayerScrollNoAdShow : TowerRules().LayerScrollAdShow;
  offer->OpenScroll(every != 0 && climbed % every == 0);
}

void DefenseTowerManager::SetRealScollAddTowerStrength(EnumTowerStrength stat, float valueStregth) {
  const TowerGain& gain = TowerGain::Of(stat);
  if (stat == HpMax)
    currHp += currHpMax * (valueStregth - 1);
  else
    Raise(gain, ShareOf(gain, valueStregth));
  PlayEffect(stat);
}

void DefenseTowerManager::PlayEffect(EnumTowerStrength stat) {
  if (const auto burst = TowerGain::Of(stat).burst)
    DefenseStaticHelper::SetTowerOrSoliderEffect(*burst, object, transPointEffect->Position(),
                                                 kEffectSize);
}
