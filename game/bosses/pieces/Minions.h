// Whom bosses call: elites without an arrow.
#pragma once
#include "game/bosses/pieces/BossController.h"
#include "game/monsters/EliteMonsterSub.h"

namespace BossNew {

// Guards its boss: it hunts only whoever comes near him.
class WolfMonsterController : public EliteMonsterSub {
 public:
  // set in the template
  bool m_ShowHP = false;
  bool m_IsProtectedParent = true;  // false: hunts everybody
  FIELDS(m_ShowHP, m_IsProtectedParent)

  void InitAttribute(int MonsterID) override;

  Ref<BossController> m_ParentMonster;
  float m_ParentAttackRange = 0;  // of its watch around the boss

 protected:
  void Decide() override;
  bool HasBoss() const { return m_ParentMonster && !m_ParentMonster->_is_death; }
};

// Goes mad when its boss dies: it strikes harder, runs faster and bears less.
class RabbitMonsterController : public WolfMonsterController {
 public:
  // set in the template; the factors count from then on
  float m_GetHitCrazyOffset = 1.5f, m_AttackCrazyOffset = 1.5f, m_RunCrazyOffset = 1.5f;
  std::vector<Ref<SceneObject>> m_CrazyEffect;
  std::vector<Ref<SceneObject>> m_ShowCrazyAttackEffects;  // in place of those of its blow
  std::vector<float> m_ShowCrazyAttackEffectDelayTimes;
  FIELDS(m_GetHitCrazyOffset, m_AttackCrazyOffset, m_RunCrazyOffset, m_CrazyEffect,
         Optional(m_ShowCrazyAttackEffects), m_ShowCrazyAttackEffectDelayTimes)

  void Update() override;
  void UpdateHp(int64_t Value) override;
  void Crazy();

 private:
  bool m_IsCrazy = false;
};

// Runs at the heroes and bursts among them, also where it cannot get away.
class ScorpionMonsterController : public EliteMonsterSub {
 public:
  // set in the template
  bool m_DontDamageFlag = false;                // nothing hurts it
  Ref<SceneObject> m_ShowEffect, m_BoomEffect;  // where it appears, where it bursts
  FIELDS(m_DontDamageFlag, m_ShowEffect, m_BoomEffect)

  void Started() override;
  void UpdateHp(int64_t Value) override;

 protected:
  void Decide() override;
  float RunsWithin() const override { return kEverywhere; }

 private:
  static constexpr float kEverywhere = 100000;
  Routine CheckNavMesh();
  void StartDetonation();
  Routine Detonate();

  bool m_Detonate = false;
};

}  // namespace BossNew
