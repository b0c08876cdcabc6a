/*
 * Sends the boss backwards while it keeps its eyes on its prey, and fires one bullet on the way.
 * PlaySkill hands the clip its speed, goal and action before the base class starts it; Update
 * turns the boss for as long as the skill is active.
 */
#include "game/bosses/pieces/BackJumpShootSkill.h"

#include "engine/platform/Log.h"
#include "game/bosses/pieces/BulletBase.h"
#include "game/foundation/effects/Effects.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(BackJumpShootSkill, BossSkillBase)

namespace {
constexpr float kFarBehind = 50;  // the clip ends the jump long before
}

void BackJumpShootSkill::PlaySkill() {
  SceneObject& boss = *m_BossController->object;
  const vec3 place = boss.Position(), forward = boss.Forward();
  Clip().m_MoveSpeed = m_JumpSpeed;
  Clip().m_TargetPoint = place - forward * kFarBehind;
  // Blocked, it faces the way it jumps. The goal comes from the forward saved above, so this turn
  // does not change it.
  if (m_BossController->IsBlocked()) boss.SetForward(-forward);
  ShowEffect(m_JumpEffect, place, 3);
  Clip().m_SkillAction = [this] { Shoot(); };
  BossSkillBase::PlaySkill();
}

// Turns with its boss until it shoots.
void BackJumpShootSkill::Announce() {
  // Read from the prefab's own BulletBase, so the warning is as wide as the bullet.
  const float width = m_BulletPrefab->Get<BulletBase>()->m_BulletWidth;
  m_BossController->Warn(Ahead(*m_BossController->object, data.Attack_Range, width),
                         "PlaySkillAction", true);
}

void BackJumpShootSkill::Update() {
  CoolDown();
  if (!IsActive()) return;
  LookAtTarget();
  Clip().m_AttackOriginPoint = Clip().m_TargetPoint;
}

void BackJumpShootSkill::Shoot() const {
  BulletBase& bullet = BulletBase::Take(*m_BulletPrefab, *m_BossController);
  bullet.m_Damage = data.Attack;
  bullet.m_Target = Target();
  bullet.m_MaxDistance = data.Attack_Range;
  // Comes last, when damage, target and reach are set.
  bullet.Init();
}

}  // namespace BossNew
