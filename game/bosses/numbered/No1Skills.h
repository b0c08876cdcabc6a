// The logger: a blow with the chainsaw, a whirl that comes after its prey, a leap onto it.
#pragma once
#include "game/bosses/numbered/SkillBase.h"
#include "game/bosses/numbered/Spots.h"

// Sets up three attacks on SkillBase: each constructor hands over the clip and state it starts
// with, and the handlers named in OPERATIONS can then be called by name as the clip plays. The
// first two end in a closing handler of their own, and the third goes through numbered stages
// before its slam. Aim and flight of the leap are kept in members, since they must last from one
// stage to the next.
class No1Skill_1 : public SkillBase {
 public:
  Ref<Particles> Skill1Particle;
  FIELDS(Skill1Particle)
  OPERATIONS(OnSkill_1Start, PlaySkill1Audio, PlaySkill1_2Audio, Skill_1DamageLogic, OnSkill_1Over)

  No1Skill_1() : SkillBase({.clip = "Skill1", .state = BossState::Skill}) {}
  void OnSkill_1Start();
  void PlaySkill1Audio();
  void PlaySkill1_2Audio();
  void Skill_1DamageLogic();
  // Takes the boss out of the BossState::Skill that the constructor asked for.
  void OnSkill_1Over() { ChangeBossNormalState(); }
};

class No1Skill_2 : public SkillBase {
 public:
  Ref<Particles> Skill2Particle;
  FIELDS(Skill2Particle)
  OPERATIONS(OnSkill_2Start, PlaySkill2Audio, Skill_2DamageLogic, OnCircleOver, OnSkill_2Over)

  No1Skill_2() : SkillBase({.clip = "Skill2", .state = BossState::StopAttack}) {}
  void BreakOff() override;
  void OnSkill_2Start();
  void PlaySkill2Audio();
  void Skill_2DamageLogic();
  void OnCircleOver();
  void OnSkill_2Over();

 protected:
  void Begin() override;
};

class No1Skill_3 : public SkillBase {
 public:
  Ref<Particles> Skill3_2Particle, Skill3_3Particle;
  Ref<SceneObject> DamagePos;  // where the slam lands
  float SprintTime = 1;        // seconds
  FIELDS(Skill3_2Particle, Skill3_3Particle, DamagePos, SprintTime)
  OPERATIONS(OnSkill3_1Over, OnSkill3_2Start, OnSkill3_2Over, OnSkill3_3Start, PlaySkill3_3Audio,
             Skill3_3DamageLogic, OnSkill3_3Over)

  No1Skill_3()
      : SkillBase({.clip = "Skill3-3",
                   .state = BossState::Skill,
                   .range = Range::Nearer,
                   .distance = 20}) {}
  void BreakOff() override;
  void Update() override;
  // Absent from OPERATIONS, so it is there for code to call and not for a clip event.
  void StartJump();

  // A run up to the leap
  void OnSkill3_1Over();
  void OnSkill3_2Start();
  void OnSkill3_2Over();
  // The leap
  void OnSkill3_3Start();
  void PlaySkill3_3Audio();
  void Skill3_3DamageLogic();
  void OnSkill3_3Over();

 protected:
  void Begin() override;

 private:
  vec3 TargetPos{0}, _end_jump_vector{0};
  // A member because a flight spans many frames; a local would lose its progress between two
  // updates.
  ArcFlight jump_;
};
