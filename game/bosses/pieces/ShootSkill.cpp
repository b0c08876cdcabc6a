/*
 * Lets the clip decide when a shot leaves: PlaySkill stores a callback, Update turns the boss to
 * its prey and keeps the aim on it while the skill is active, and the callback fills a bullet from
 * the skill's row and starts it.
 */
#include "game/bosses/pieces/ShootSkill.h"

#include "engine/content/Words.h"
#include "game/bosses/pieces/Bullets.h"
#include "game/bosses/pieces/DamageCatch.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(ShootSkill, BossSkillBase)
WORDS(ShootSkill, m_ControlWidthAtTable, "nothing width blast")

void ShootSkill::PlaySkill() {
  Clip().m_SkillAction = [this] { Shoot(); };
  BossSkillBase::PlaySkill();
}

void ShootSkill::Update() {
  CoolDown();
  if (!IsActive()) return;
  LookAtTarget();
  Clip().m_AttackOriginPoint = Clip().m_TargetPoint;
}

void ShootSkill::Shoot() const {
  BulletBase& bullet = BulletBase::Take(*m_BulletPrefab, *m_BossController);
  if (m_IsTrailDamage) {
    CatchDataBase& trail = *bullet.object->Add<CatchDataBase>();
    trail.m_Damage = data.Attack;
    trail.m_Height = data.Attack_Range;
    trail.m_Width = data.Attack_Width;
    trail.m_Duration = data.Duration;
  }
  bullet.m_SkillData = data;
  bullet.m_Damage = data.Attack;
  bullet.m_Target = Target();
  bullet.m_MaxDistance = data.Attack_Range;
  // With 无 neither line writes to the bullet; a bullet without a BoomBullet ignores the blast
  // width.
  if (m_ControlWidthAtTable == ControlType::子弹宽度) bullet.m_BulletWidth = data.Attack_Width;
  if (m_ControlWidthAtTable == ControlType::子弹爆炸范围)
    if (const auto bomb = bullet.Get<BoomBullet>()) bomb->m_BoomRange = data.Attack_Width;
  bullet.Init();
}

}  // namespace BossNew
