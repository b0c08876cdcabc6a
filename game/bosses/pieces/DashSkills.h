// Skills that carry the boss through the squad. The clip tells when it starts and ends.
#pragma once
#include "game/bosses/pieces/BossSkillBase.h"
#include "game/monsters/Prey.h"

namespace BossNew {

// A charge that steers after its prey and takes along whoever is in the way.
class SprintAttackSkill : public BossSkillBase {
 public:
  float m_SprintOffset = 1.3f;  // times its running speed
  FIELDS(m_SprintOffset)

  void PlaySkill() override;
  void Announce() override;
  void Update() override;

 private:
  void Steer() const;
  void Shove() const;
};

// A straight lunge to where its prey stands, and a blow there (SphereHitAtAngle). PlaySkillAction
// turns it for whatever comes next.
class MoveAttackSkill : public BossSkillBase {
 public:
  bool m_IsLookAt = false;     // follows its prey meanwhile
  float m_SprintSpeed = 1.3f;  // times its running speed
  FIELDS(m_IsLookAt, m_SprintSpeed)

  void PlaySkill() override;
  void Announce() override;
  void Update() override;

 protected:
  virtual const char* BlowEvent() const { return "SphereHitAtAngle"; }
  Cone Reach() const;  // of the blow, from where the lunge ends

 private:
  Routine TurnToTarget();
};

}  // namespace BossNew
