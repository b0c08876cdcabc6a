// The miner: a mine slides at its prey, another falls behind it, and where he lands lie three more.
#pragma once
#include "game/bosses/numbered/LeapSkill.h"

class No15Skill_1 : public SkillBase {
 public:
  Ref<Particles> Skill1Particle;
  Ref<SceneObject> LandMineObj, LaunchPos;  // a Skill1LandMineMove; his hands
  FIELDS(Skill1Particle, LandMineObj, LaunchPos)
  OPERATIONS(OnSkill_1Start, OnSkill_1Over, PlayAttackAudio)

  No15Skill_1() : SkillBase({.clip = "Skill1", .state = BossState::Skill}) {}
  void OnSkill_1Start();
  void OnSkill_1Over() { ChangeBossNormalState(); }
  void PlayAttackAudio();

 protected:
  void Begin() override;

 private:
  vec3 aim_{0};  // where its prey stood when he took the mine
};

class No15Skill_2 : public SkillBase {
 public:
  Ref<Particles> Skill2Particle;
  Ref<SceneObject> LandMineObj, LaunchPos;  // a Skill2LandMineMove
  FIELDS(Skill2Particle, LandMineObj, LaunchPos)
  OPERATIONS(OnSkil_2Start, OnSkill_2Over)

  No15Skill_2()
      : SkillBase({.trigger = "Skill2",
                   .state = BossState::Skill,
                   .range = Range::RowNearer,
                   .looksPast = 10}) {}
  void OnSkil_2Start();
  void OnSkill_2Over() { ChangeBossNormalState(); }

 protected:
  void Begin() override;

 private:
  vec3 TargetPos{0};
};

class No15Skill_3 : public LeapSkill {
 public:
  Ref<SceneObject> PerpareJumpSmoke, JumpOverSmoke;
  Ref<SceneObject> LandMine;  // a Skill3LandMineMove
  FIELDS(PerpareJumpSmoke, JumpOverSmoke, LandMine)
  OPERATIONS(OnSkill3_2Over)

  No15Skill_3()
      : LeapSkill({.trigger = "Skill3_1",
                   .state = BossState::Skill,
                   .range = Range::RowNearer,
                   .looksPast = 10,
                   .rest = SkillStart::Rest::FromEnd}) {}
  void OnSkill3_2Over();

 protected:
  void Begin() override;
  void Land() override;
};
