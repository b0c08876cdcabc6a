// The archer: shoots from afar, until he draws his sword for good.
#pragma once
#include "game/bosses/numbered/BossMonster.h"
#include "game/bosses/numbered/StraightShot.h"

class BossMonsterChild : public BossMonster {
 public:
  enum class BossWeaponState { arrow, Sword };

  // set in the template
  float Arrow_AttackRange = 10;  // units; his row has the sword's reach
  Ref<SceneObject> WeawponLaunch, WeawponPrefab;
  Ref<Particles> ShootParticle;
  FIELDS(Arrow_AttackRange, WeawponLaunch, ShootParticle, WeawponPrefab)
  OPERATIONS(State1Attack)

  void UpdateHp(int64_t Value) override;
  void DetectionTarget() override;
  void OnAttackAnimationStart() override;
  void State1Attack();  // called by the bow's clip: the arrow flies

  BossWeaponState CurrentBossWeaponState = BossWeaponState::arrow;

 protected:
  bool MayWalk() const override;
  float StrikesAt() const override;
};

class Boss9_Weapon : public StraightShot {
 public:
  static constexpr float WeaponFlyDes = 20;  // units

  Boss9_Weapon() : StraightShot(true) {}
  void SetSkillData(const DataStruct::MosterBaseAttribute& boss, vec3 target);
};
