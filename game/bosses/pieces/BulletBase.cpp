/*
 * Takes a bullet from the pool, placed at the boss's hand or, without one, at the boss itself, and
 * aims it level. The caller fills the fields between Take and Init, because Init reads m_Target,
 * or m_Forward without one.
 */
#include "game/bosses/pieces/BulletBase.h"

#include "game/foundation/effects/VesselPool.h"
#include "game/foundation/sound/NamedSound.h"

namespace BossNew {

REGISTER(BulletBase, Component)

BulletBase& BulletBase::Take(const SceneObject& source, BossController& boss) {
  const SceneObject& hand = boss.m_AttackHandPoint ? *boss.m_AttackHandPoint : *boss.object;
  return *VesselPool::Instance()
              .Instantiate(source.name, &source, boss.object->Parent(), hand.Position(), kNoTurn)
              ->Get<BulletBase>();
}

void BulletBase::Init() {
  if (!m_Target) return object->SetForward(m_Forward);
  const vec3 way = m_Target->Position() - object->Position();
  object->SetForward({way.x, 0, way.z});
}

void BulletBase::PlayAudio(std::string est) { PlaySoundNamed(est); }

}  // namespace BossNew
