// A ring of fire around the boss that grows. Who stands close to the boss is safe, and so is who
// leaves in time.
#pragma once
#include "game/bosses/pieces/BossBuffBase.h"
#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

class FireCircleBuff : public BossBuffBase {
 public:
  float m_DamageDeltaTime = .2f;  // seconds
  float m_Speed = 0;              // units a second that it grows
  int64_t m_Damage = 0;
  float m_DamageRange = 0, m_NoDamageRange = 0;  // its outer and its inner edge
  Ref<SceneObject> m_Ring;                       // grows with it: one unit is its outer edge
  Ref<SceneObject> m_Ground;                     // red as long as it burns

  void Update() override;
  void Destroyed() override;

 private:
  float m_SinceDamage = 0;
};

class FireCircleSkill : public BossSkillBase {
 public:
  float m_DamageDeltaTime = .2f, m_Speed = 1;
  Ref<SceneObject> m_Ring;
  FIELDS(m_DamageDeltaTime, m_Speed, m_Ring)

  void PlaySkill() override;
  void Announce() override;

 private:
  void AddRing();

  Ref<FireCircleBuff> m_Buff;
};

}  // namespace BossNew
