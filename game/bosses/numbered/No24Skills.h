// The cannoneer: takes his stance and leaps, fires a salvo into the air, or leaps at once.
#pragma once
#include "game/bosses/numbered/LeapSkill.h"

// Declares two leaps built on LeapSkill and a salvo built on SkillBase. All three settings ask for
// Rest::FromEnd, and the closing handlers answer it by calling Rest before the normal state
// returns. The leaps override Begin to choose the landing point and Land to add their particles.
class No24Skill_1 : public LeapSkill {
 public:
  Ref<Particles> Skill1Particle;
  FIELDS(Skill1Particle)
  OPERATIONS(OnSkill_1Start, OnStayAniOver, OnSkill_1Over, PlayAttackAudio, PlayEffectSound)

  No24Skill_1()
      : LeapSkill({.trigger = "Skill_1",
                   .state = BossState::Skill,
                   .looksPast = 10,
                   .rest = SkillStart::Rest::FromEnd}) {}
  void OnSkill_1Start();
  void OnStayAniOver();
  void OnSkill_1Over();
  void PlayAttackAudio();  // he lands
  void PlayEffectSound();

 protected:
  void Begin() override;
  void Land() override;

 private:
  // Written in Begin and read by both the warning and the leap, which come later from separate
  // handlers.
  vec3 Skill_1TargetPos{0};
};

class No24Skill_2 : public SkillBase {
 public:
  // The prefab must carry that component: Shoot fetches it and writes to it at once.
  Ref<SceneObject> Bullet, ShootPos;  // a Skill1BulletMove
  Ref<Particles> Skill1Particle;
  FIELDS(Bullet, ShootPos, Skill1Particle)
  OPERATIONS(StartShoot, OnSkill_2Over)

  No24Skill_2()
      : SkillBase({.trigger = "Skill_2",
                   .state = BossState::Skill,
                   .range = Range::RowNearer,
                   .rest = SkillStart::Rest::FromEnd}) {}
  void BreakOff() override;
  void PhysicsStep() override;
  void StartShoot();
  void OnSkill_2Over();

 protected:
  void Begin() override;

 private:
  void Shoot();
  int TotalBulletCount = 0, CurrentCount = 0;
  // True from StartShoot until the count is reached or the skill is broken off; PhysicsStep does
  // nothing while it is false.
  bool IsStartShoot = false;
};

class No24Skill_3 : public LeapSkill {
 public:
  Ref<Particles> SkillParticle;
  FIELDS(SkillParticle)
  OPERATIONS(OnSkill_3Over, PlayEffectSound)

  No24Skill_3()
      : LeapSkill({.trigger = "Skill_3",
                   .state = BossState::Skill,
                   .looksPast = 10,
                   .rest = SkillStart::Rest::FromEnd}) {}
  void OnSkill_3Over();
  void PlayEffectSound();

 protected:
  void Begin() override;
  void Land() override;
};
