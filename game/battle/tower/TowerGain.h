// Whatever a card can raise is a row of TowerGain.cpp. Cards, opening picks, scroll offers, texts,
// chips and bursts read it there.
#pragma once
#include <optional>
#include <span>
#include <string>

#include "game/foundation/tables/ReadDefenseRelateData.h"

class DefenseTowerManager;
class Image;

// What the tower can gain
enum class EnumTowerStrength { ValueAttack, SpeedAttack, HpMax, ScopeAttack, NumberAttack };
// The bursts that show a gain, on the tower or around the squad
enum class EnumEffectStrength {
  ValueAttack,
  SpeedAttack,
  Hp,
  SpeedMove,
  TimeContinue,
  AttackNumber
};

struct TowerGain {
  using Card = DataStruct::DefenseStrengthData;
  static constexpr const char* kNumberColor = "3AFD57";
  enum Unit { Share, Amount, Seconds };  // x150%; +2; +2.5

  double (*column)(const Card&);
  Unit unit;
  const char* name;  // key of its text, group "UI"
  std::optional<EnumEffectStrength> burst;

  // Only what the tower can gain goes on:
  std::optional<EnumTowerStrength> stat;
  const char* picture;                            // of UI/Defense; its plate adds "BackGround"
  void (DefenseTowerManager::*raise)(double by);  // a share on top of 1, or an amount
  // and what also comes without a card:
  int pick;                                               // its card in the opening picks
  const List<int> DataStruct::DefenseBaseProp::*offered;  // range of a scroll offer

  static std::span<const TowerGain> All();
  static const TowerGain& Of(EnumTowerStrength stat);

  bool IsFactor() const { return unit == Share; }
  std::string Name() const;                 // in the player's language
  std::string Reads(float strength) const;  // a factor or an amount: x150%, +2
  std::string Picture() const;
  void Show(Image& icon, Image& plate) const;
};
