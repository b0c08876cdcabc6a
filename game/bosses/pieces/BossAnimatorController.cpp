/*
 * Carries out what the clips of a boss ask for: turning, aiming and plain shots. Moves aim at
 * m_TargetPoint and blows at m_AttackOriginPoint; the events here copy a position into them at
 * that moment, so neither follows the prey afterwards. Only the look at the target goes on, frame
 * by frame, between its start and end events.
 */
#include "game/bosses/pieces/BossAnimatorController.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "game/bosses/pieces/BossController.h"
#include "game/bosses/pieces/BulletBase.h"
#include "game/foundation/sound/AnySound.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/SkillPiece.h"

namespace BossNew {

REGISTER(BossAnimatorController, SkillAnimator)

namespace {

constexpr float kViewAngle = 60;  // degrees to either side

void TurnTo(SceneObject& boss, const SceneObject& prey) {
  const vec3 way = prey.Position() - boss.Position();
  // Without the height the boss stays upright: prey at 3, 5, 4 from it gives a heading of 3, 0, 4.
  boss.SetForward({way.x, 0, way.z});
}

}  // namespace

void BossAnimatorController::Fall() {
  // Otherwise Update would go on turning the fallen boss to its prey.
  m_IsLookAtAttackTarget = false;
  if (m_Owner->m_State != BossState::Die && SoldierMgr::_instance)
    SoldierMgr::_instance->DOShakePosition();
  SkillAnimator::Fall();
  EffectSoundManager::PlaySingleMusic(
      AnySound(EffectSoundType::boss死亡1, EffectSoundType::boss死亡2));
}

// A plain shot flies as far as a plain blow reaches.
void BossAnimatorController::Warn() {
  SkillAnimator::Warn();
  const auto& boss = static_cast<const BossController&>(*m_Owner);
  const float seconds = m_Animator->TimeTo("InitProjectile");
  // A time of 0 is taken as a clip without a shot, so there is nothing to warn of.
  if (seconds == 0 || !boss.m_AttackProjectilePrefab) return;
  const float width = boss.m_AttackProjectilePrefab->Get<BulletBase>()->m_BulletWidth;
  // Width and reach are those InitProjectile shoots with, so the warning matches the shot.
  m_Owner->Warn(Ahead(*boss.object, boss.baseAttribute.Hit_Range, width), seconds);
}

float BossAnimatorController::AngleOf(const SkillPiece* skill, const Shape& shape) const {
  // The event's own angle goes first, then the skill's, then 60 for a plain blow.
  // SphereHitAtAngle(30) gives 30, while 0 counts as not given.
  return shape.angle ? shape.angle : skill ? skill->m_HitAngle : kViewAngle;
}

void BossAnimatorController::Update() {
  // Turns before the base class's step, so that this frame's step already has the new heading.
  if (m_IsLookAtAttackTarget && m_Owner->m_FollowTarget)
    TurnTo(*m_Owner->object, *m_Owner->m_FollowTarget);
  SkillAnimator::Update();
}

void BossAnimatorController::SetJumpTargetPointToFollowTarget() {
  // Without prey the earlier goal and heading stay.
  if (!m_Owner->m_FollowTarget) return;
  m_TargetPoint = m_Owner->m_FollowTarget->Position();
  TurnTo(*m_Owner->object, *m_Owner->m_FollowTarget);
}

void BossAnimatorController::SetAttackCenterToSelf() {
  m_AttackOriginPoint = m_Owner->object->Position();
}

void BossAnimatorController::SetAttackCenterToAttackTarget() {
  if (m_Owner->m_FollowTarget) m_AttackOriginPoint = m_Owner->m_FollowTarget->Position();
}

void BossAnimatorController::InitProjectile() {
  auto& boss = static_cast<BossController&>(*m_Owner);
  BulletBase& bullet = BulletBase::Take(*boss.m_AttackProjectilePrefab, boss);
  bullet.m_Damage = boss.baseAttribute.Attack;
  // The shot gets the boss's heading at this moment and no target.
  bullet.m_Forward = boss.object->Forward();
  bullet.m_MaxDistance = boss.baseAttribute.Hit_Range;
  bullet.Init();
}

void BossAnimatorController::SetRotateSpeed(float speed) {
  m_Owner->_mesh_agent->angularSpeed = speed;
}

}  // namespace BossNew
