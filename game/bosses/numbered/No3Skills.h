// The ram: throws kegs that burst, and charges head first.
#pragma once
#include "game/bosses/numbered/SkillBase.h"
#include "game/bosses/numbered/Spots.h"

// Both throws derive from it, neither from the other: a clip calls all who have its event.
class KegSkill : public SkillBase {
 public:
  Ref<SceneObject> WeawponLaunch, WeawponPrefab;
  Ref<Particles> ShootParticle;
  FIELDS(WeawponLaunch, ShootParticle, WeawponPrefab)

  using SkillBase::SkillBase;

 protected:
  void Throw();
};

class No3Skill_1 : public KegSkill {
 public:
  OPERATIONS(InstatiateWeapon, AttackAudio_1, AttackAudio_2, Skill1_Audio, OnSkill_1Over)

  No3Skill_1() : KegSkill({.trigger = "Skill1", .state = BossState::Skill}) {}
  void InstatiateWeapon() { Throw(); }
  void AttackAudio_1();
  void AttackAudio_2();
  void Skill1_Audio();
  void OnSkill_1Over() { ChangeBossNormalState(); }
};

class No3Skill_2 : public SkillBase {
 public:
  float Skill_Des = 5;  // so near it strikes
  Ref<Particles> SpeedUp_Effect, Skill_Effect;
  Ref<SceneObject> BoombEffect;
  FIELDS(Skill_Des, SpeedUp_Effect, Skill_Effect, BoombEffect)
  OPERATIONS(OnSkill_2Start, OnSkill_2Over, Skill_2DamageLogic)

  No3Skill_2()
      : SkillBase({.state = BossState::StopAttack, .range = Range::Within, .distance = 15}) {}
  void BreakOff() override;
  void Update() override;
  void PlaySkill2();  // the charge ends in a blow, wherever it is
  void OnSkill_2Start();
  void OnSkill_2Over() { ChangeBossNormalState(); }
  void Skill_2DamageLogic();

 protected:
  void Begin() override;
};

class No3Skill_3 : public KegSkill {
 public:
  OPERATIONS(Skill3_InstatiateWeapon, OnSkill_3Over)

  No3Skill_3() : KegSkill({.trigger = "Skill3", .state = BossState::Skill}) {}
  void Skill3_InstatiateWeapon();
  void OnSkill_3Over() { ChangeBossNormalState(); }
};

// Flies in a curve and bursts where it comes down, or at a hero on the way.
class Skill3Weapon : public Component {
 public:
  Ref<SceneObject> BoombEffect;
  FIELDS(BoombEffect)

  void SetWeaponData(const DataStruct::BossSkillAttribute& row, vec3 target);
  void Update() override;
  void TriggerEnter(SceneObject& other) override;

 private:
  void Explode();
  Ref<SceneObject> danger_;
  DataStruct::BossSkillAttribute bossSkillData;
  ArcFlight flight_;
};
