// Skills that change the boss for a while: ground burns behind it, or its first skill needs no
// rest.
#pragma once
#include "game/bosses/pieces/BossBuffBase.h"
#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

// Leaves pieces of a trail, each a TrailDamageCheckCatch.
class TrailDamageBuff : public BossBuffBase {
 public:
  Ref<SceneObject> m_TrailPrefab;
  int64_t m_Damage = 1;
  float m_TrailHideTime = 2;     // seconds a piece stays
  float m_TrailBirthTime = .2f;  // seconds between two
  float m_Radius = 0;

  void PhysicsStep() override;

 private:
  float m_SinceBirth = 0;
};

class BuffAddSkill : public BossSkillBase {
 public:
  Ref<SceneObject> m_TrailBuffPrefab;
  FIELDS(m_TrailBuffPrefab)

  void PlaySkill() override;
  void Announce() override;

 private:
  Ref<TrailDamageBuff> m_HasTrailDamageBuff;
};

class ResetCDBuff : public BossBuffBase {
 public:
  Ref<SkillPiece> m_BossSkillBase;  // has no cool-down meanwhile

  void PhysicsStep() override;
};

// Has no clip of its own.
class ResetCDSkill : public BossSkillBase {
 public:
  Ref<SceneObject> m_BuffEffect;  // on the boss meanwhile
  FIELDS(m_BuffEffect)

  void PlaySkill() override;

 private:
  Ref<ResetCDBuff> m_HasResetCDBuff;
};

}  // namespace BossNew
