// Skills that hurt all before the boss as long as they last: a wind, a flame, a jet of venom. Their
// clip winds up, calls EnableMono and loops while "IsSkill" is true.
#pragma once
#include "game/bosses/pieces/BossBuffBase.h"
#include "game/bosses/pieces/BossSkillBase.h"
#include "game/monsters/Prey.h"

namespace BossNew {

// Hurts nobody until it is switched on.
class KeepDamageBuff : public BossBuffBase {
 public:
  struct Jet {
    int64_t damage = 0;
    float angle = 60;  // degrees, all of it
    float radius = 5;
    bool turns = true;  // the boss, after its prey
    float moveSpeed = 0;
  };
  void Init(BossController* bossController, float duration, const Jet& jet,
            SkillEffectBase* effect);
  void Enabled() override;
  void PhysicsStep() override;
  void Update() override;
  void Destroyed() override;

 private:
  void Follow();

  Jet m_Jet;
  Ref<SkillEffectBase> m_Effect;
  Ref<SceneObject> m_Ground;  // red as long as it hurts
  float m_SinceDamage = 0;
};

// A wind around which it slowly turns.
class KeepDamageSkill : public BossSkillBase {
 public:
  Ref<SkillEffectBase> m_BuffEffect;
  FIELDS(m_BuffEffect)

  KeepDamageSkill() : KeepDamageSkill(Manner{}) {}
  void PlaySkill() override;
  void Announce() override;
  void Update() override;

 protected:
  struct Manner {
    bool turns = true;
    float walks = 0;  // times its running speed
  };
  explicit KeepDamageSkill(Manner manner) : m_Manner(manner) {}

 private:
  Manner m_Manner;
  Ref<KeepDamageBuff> m_HasKeepDamageBuff;
};

// A flame with which it walks after its prey.
class KeepFireSkill : public KeepDamageSkill {
 public:
  KeepFireSkill() : KeepDamageSkill({.walks = .8f}) {}
};

// A jet that stays where it was spat.
class SpitVenomSkill : public KeepDamageSkill {
 public:
  SpitVenomSkill() : KeepDamageSkill({.turns = false}) {}
  void PlaySkill() override;
};

}  // namespace BossNew
