// The tower that the squad defends: its life, its strikes, what makes it stronger, and the end of
// the run when it falls. Its object wears the tag "DefenseTower", which is how enemies tell it from
// a hero.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/object/Component.h"
#include "game/battle/tower/DefenseStaticHelper.h"

class Lightning;

class DefenseTowerManager : public Component {
 public:
  using EnumTowerStrength = DefenseStaticHelper::EnumTowerStrength;
  static inline Ref<DefenseTowerManager> _instance;  // none outside of tower stages

  // set in the template
  Ref<SceneObject> launchPoint;  // where strikes start
  Ref<SceneObject> weaponObj;    // a strike: its Lightning is aimed at the target
  Ref<SceneObject> GoEffectTowerHurt, GoEffectTowerCommon, GoEffectTowerDeath;
  Ref<SceneObject> GoTowerALive, GoTowerDeath;
  Ref<SceneObject> goScope;           // the ring on the ground
  Ref<SceneObject> transPointEffect;  // where a gain bursts
  Ref<Animator> animator;             // rocks it when it is bitten
  FIELDS(launchPoint, weaponObj, GoEffectTowerHurt, GoEffectTowerCommon, GoEffectTowerDeath,
         GoTowerALive, GoTowerDeath, goScope, transPointEffect, animator)
  OPERATIONS(SetDeath, OpenResultUI)

  double currHp = 0, currHpMax = 0;
  bool isDeath = false;        // has fallen
  double currAttackDis = 0;    // units
  double currAttackSpeed = 0;  // seconds from one strike to the next
  double currAttackValue = 0;
  int currAttackMaxTargetCount = 0;

  void Created() override;
  void Started() override;
  void Update() override;

  // No hit takes more than 8 % of its full life; a negative one takes 2 % of what is left.
  void HitPlayer(int64_t hp, bool is_play_sound);

  // Cards: a share on top of 1, or an amount
  void StrengthAttackValue(double radio);
  void StrengthAttackSpeed(double radio);
  void StrengthHp(double radio);
  void StrengthAttackScope(double radio);
  void StrengthAttackNum(double num);
  void Raise(const TowerGain& gain, double by);  // by one of these rules, and tells the player

  // Who goes on at a high layer finds a tower that has kept up with the dead, and picks one gain
  void SetInitStrength();                               // the loading screen calls it, once a run
  static float InitStrengthOf(EnumTowerStrength stat);  // a factor or an amount
  void SetRealTowerStrength(EnumTowerStrength stat, float valueStregth);

  // Scroll offers
  void CheckScrollAddProp();  // after each layer: is it time for one?
  void SetRealScollAddTowerStrength(EnumTowerStrength stat, float valueStregth);  // life: heals

  void PlayEffect(EnumTowerStrength stat);
  void UpdateTowerScope();
  void SetDeath();
  void OpenResultUI();

 private:
  void Fall();
  void ShowToEverybody() const;
  void ShowLife();
  Routine DetectionMonster();  // looks round as often as it can strike
  void Strike();
  void ShowFlash(const Ref<SceneObject>& target);

  std::vector<Ref<SceneObject>> listTarget;  // of the next strike
  std::vector<Ref<Lightning>> flashes;       // in sight
  double preHp = 0;                          // as shown
};
