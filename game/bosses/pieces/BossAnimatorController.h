// The clip events of bosses: those of elites, and more to aim with. Their blows never hurt a tower.
#pragma once
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

class BossAnimatorController : public SkillAnimator {
 public:
  OPERATIONS(SphereHitAtAngle, LongRectHit, SetJumpTargetPointToFollowTarget, SetAttackCenterToSelf,
             SetHitCenterForwardOffset, SetAttackCenterToAttackTarget, StartLookAtAttackTarget,
             EndLookAtAttackTarget, InitProjectile, SetRotateSpeed)

  // Called by clips
  void SphereHitAtAngle(float angle) { Hit({.angle = angle}); }  // degrees to either side
  void LongRectHit() { Hit({.isBox = true, .isNarrow = true}); }
  void SetJumpTargetPointToFollowTarget();  // moves go there, and it looks there
  void SetAttackCenterToSelf();
  void SetAttackCenterToAttackTarget();
  void SetHitCenterForwardOffset(float count) { m_HitCenterForwardOffset = count; }
  void StartLookAtAttackTarget() { m_IsLookAtAttackTarget = true; }
  void EndLookAtAttackTarget() { m_IsLookAtAttackTarget = false; }
  void InitProjectile();
  void SetRotateSpeed(float speed);  // degrees a second, while it walks

  void Update() override;

 protected:
  void Fall() override;
  void Warn() override;
  Whom Prey() const override { return Whom::Heroes; }
  float AngleOf(const SkillPiece* skill, const Shape& shape) const override;
  float BeforePrey() const override { return .5f; }

 private:
  bool m_IsLookAtAttackTarget = false;
};

}  // namespace BossNew
