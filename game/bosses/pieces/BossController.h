// A boss made of skill pieces: components of its template, each of which finds its numbers in the
// boss skill table. Some bosses keep their distance. How the next one is made: docs/bosses.md.
#pragma once
#include "game/monsters/SkilledMonster.h"

namespace BossNew {

using BossState = EliteState;

class BossController : public SkilledMonster {
 public:
  // set in the template
  float m_BackDistanc = -1;                   // backs off from who is nearer; -1: never
  Ref<SceneObject> m_AttackProjectilePrefab;  // what InitProjectile fires,
  Ref<SceneObject> m_AttackHandPoint;         // and where from
  FIELDS(m_BackDistanc, Optional(m_AttackProjectilePrefab), Optional(m_AttackHandPoint))

  void InitAttribute(int MonsterID) override;
  void ResurrectionBoss() override;
  void SleepMonster() override;
  // Something stands before it, as near as it would back off to.
  bool IsBlocked() const;

 protected:
  float RunsWithin() const override;
  bool KeepAway() override;

 private:
  void SetUpSkills();
  void BackOff();
  float KeptDistance() const { return (m_BackDistanc + baseAttribute.Attack_Range) * .6f; }
};

}  // namespace BossNew
