// The werewolf: rages, sprints at whoever is far away and slams, and calls a tornado.
#pragma once
#include "game/bosses/numbered/SkillBase.h"

class No7Skill_1 : public SkillBase {
 public:
  float Run_Stay_Time = 8;  // seconds of rage
  Ref<Particles> Prepare_Effect, SpeedUp_Effect;
  FIELDS(Run_Stay_Time, Prepare_Effect, SpeedUp_Effect)
  OPERATIONS(OnSkill_1Start, OnSkill_1Over, Attack_Audio, Skill1_Audio)

  No7Skill_1()
      : SkillBase({.trigger = "Skill1", .range = Range::Any, .coolDown = 15, .every = .5f}) {}
  void BreakOff() override;
  void OnSkill_1Start() { ChangeBossSkillState(); }
  void OnSkill_1Over();
  void Attack_Audio();
  void Skill1_Audio();
  void CalmDown();

 protected:
  void Begin() override;
};

class No7Skill_2 : public SkillBase {
 public:
  float DamageAngle = 60;  // degrees, from side to side
  Ref<Particles> SkillAttack_Effect;
  FIELDS(DamageAngle, SkillAttack_Effect)
  OPERATIONS(OnSkill_2Start, OnSkill_2Over, Skill2_2Audio, Skill2_3Audio)

  No7Skill_2()
      : SkillBase({.trigger = "Sprint", .range = Range::Beyond, .distance = 9, .looksPast = 10}) {}
  void BreakOff() override;
  void OnSkill_2Start();
  void OnSkill_2Over();
  void Skill2_2Audio();
  void Skill2_3Audio();  // the slam itself

 protected:
  void Begin() override;

 private:
  Cone Slam() const { return Before(skillData.Attack_Dis, DamageAngle / 2); }
};

class No7Skill_3 : public SkillBase {
 public:
  Ref<SceneObject> TornadoParticle;
  FIELDS(TornadoParticle)
  OPERATIONS(OnSkill_3Start, OnSkill_3Over, Skill3_1Audio, InstantiatetTornado)

  No7Skill_3() : SkillBase({.trigger = "Skill3", .every = .5f}) {}
  void OnSkill_3Start();
  void OnSkill_3Over() { ChangeBossNormalState(); }
  void Skill3_1Audio();
  void InstantiatetTornado();

 private:
  vec3 Place() const;  // where it rises
};

// The tornado: comes after the boss's prey for eight seconds and hurts all around it.
class Skill3WeaponLogic : public Component {
 public:
  float agent_Speed = 20, SurvivalTime = 8;
  FIELDS(agent_Speed, SurvivalTime)

  void SetWeaponData(const DataStruct::BossSkillAttribute& row, BossMonster* boss);
  void HitDetection();
  void Started() override;
  void Update() override;

 private:
  DataStruct::BossSkillAttribute bossSkillData;
  Ref<BossMonster> bossMonster;
  Ref<Agent> _agent;
};
