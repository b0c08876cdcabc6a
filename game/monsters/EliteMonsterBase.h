// An elite: it walks up to a hero, runs when it is near, and strikes or uses a skill, whose clips
// tell when that hits (EliteAnimatorController). Its life bar shows while it is being hurt.
#pragma once
#include "game/monsters/MonsterBase.h"

class EliteAnimatorController;
class EliteSkillBase;

enum class EliteState {
  Idle,
  Run,
  Ready,
  Attack,
  Skill_1,
  Skill_2,
  Skill_3,
  Die
};  // Ready: its clip begins

class EliteMonsterBase : public MonsterBase {
 public:
  // set in the template
  bool m_CanAttack = true;
  std::vector<Ref<SceneObject>> m_ShowAttackEffects;  // shown anew with every blow,
  std::vector<float> m_ShowAttackEffectDelayTimes;    // after so many seconds
  FIELDS(m_CanAttack, m_ShowAttackEffects, m_ShowAttackEffectDelayTimes)

  EliteMonsterBase() { scaling_ = EnemyScaling::Elite; }
  void InitAttribute(int MonsterID) override;
  void UpdateHp(int64_t Value) override;
  void SleepMonster() override;
  void StopMoveAndAttack() override { m_DontMoveAndAttack = false; }
  void Update() override;
  bool LookToTarget();  // turns a little; true: it faces its prey

  EliteState m_EliteState = EliteState::Idle;
  bool m_DontMoveAndAttack = false;
  Ref<SceneObject> m_FollowTarget;
  float m_DistanceForTarget = 0;
  std::vector<Ref<EliteSkillBase>> m_EliteSkills;  // the first that may is used
  Ref<EliteAnimatorController> m_EliteAnimatorController;

 protected:
  virtual bool Knows(const EliteSkillBase&) const { return true; }
  void DetectionTarget();
  bool SkillCheck();

 private:
  void Decide();
  void Chase(float walksBeyond);

  size_t m_TargetFindIndex = 0;
  float m_TargetMinDistance = 10000;
  Ref<SceneObject> m_FindTarget;
};
