// What elites and the bosses of namespace BossNew share: they walk up to a hero, run when he is
// near, and strike or use one of the skills that sit beside them as components. Their clips tell
// when a blow lands (SkillAnimator).
//   EliteMonsterBase          elites, and whom they summon
//   BossNew::BossController   bosses; some keep their distance
#pragma once
#include "game/monsters/MonsterBase.h"
#include "game/monsters/SkillEffectBase.h"

class SkillAnimator;
class SkillPiece;

enum class EliteState {
  Idle,
  Run,
  Ready,  // its clip begins
  Attack,
  Skill_1,
  Skill_2,
  Skill_3,
  Die
};

class SkilledMonster : public MonsterBase {
 public:
  // set in the template
  bool m_CanAttack = true;
  std::vector<Ref<SkillEffectBase>> m_AttackEffects;  // played with every blow,
  std::vector<float> m_AttackEffectDelayTimes;        // after so many seconds
  std::vector<Ref<SceneObject>> m_ShowAttackEffects;  // shown anew with every blow
  std::vector<float> m_ShowAttackEffectDelayTimes;
  Ref<SceneObject> m_DieEffect;
  FIELDS(m_CanAttack, Optional(m_AttackEffects), m_AttackEffectDelayTimes,
         Optional(m_ShowAttackEffects), m_ShowAttackEffectDelayTimes, m_DieEffect)

  void UpdateHp(int64_t Value) override;
  bool MayAttack() const override { return m_CanAttack && MonsterBase::MayAttack(); }
  void StopMoveAndAttack() override { m_DontMoveAndAttack = false; }
  void Update() override;
  void ChangeAttribute(int i);  // an i-th of its life and of its attacks
  bool LookToTarget();          // turns a little; true: it faces its prey

  // Skills tell it of themselves when it is set up. Two cannot share a state: the first has it.
  bool AddSkill(SkillPiece& skill);
  SkillPiece* SkillOf(EliteState state) const;

  EliteState m_State = EliteState::Idle;
  bool m_DontMoveAndAttack = false;
  Ref<SceneObject> m_FollowTarget;
  float m_DistanceForTarget = 0;
  std::vector<Ref<SkillPiece>> m_Skills;  // the first that may is used
  Ref<SkillAnimator> m_AnimatorController;

 protected:
  virtual bool MayBeLured() const { return false; }
  virtual float RunsWithin() const { return baseAttribute.Run_Range; }  // farther away it walks
  virtual bool KeepAway() { return false; }  // true: it is busy with that
  virtual void Decide();                     // walk, strike or use a skill
  void Chase();

 private:
  void DetectionTarget();
  bool SkillCheck();
  bool MayBegin(const SkillPiece& skill) const;

  size_t m_TargetFindIndex = 0;
  float m_TargetMinDistance = 10000;
  Ref<SceneObject> m_FindTarget;
};
