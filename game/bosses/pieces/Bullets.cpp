/*
 * Moves the bullets that bosses fire and decides whom they hurt and when they end. Init aims a
 * bullet and, for one in an arc, fixes the landing place; Update then carries it on until it
 * lands, has flown its distance or is stopped by prey. GiddinessBoomBullet borrows level flight
 * and damage from BoomBullet but has its own ending. Bullets come from a pool, so what one flight
 * gathers is cleared in Enabled before the next.
 */
#include "game/bosses/pieces/Bullets.h"

#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/effects/VesselPool.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/RoleController.h"
#include "game/monsters/Danger.h"
#include "game/monsters/TrailDamageCheckCatch.h"

namespace BossNew {

REGISTER(CrossBullet, BulletBase)
REGISTER(BoomBullet, BulletBase)
REGISTER(GiddinessBoomBullet, BoomBullet)

namespace {
constexpr float kHitShows = 2;  // seconds
}

// ------------------------------------------------------------------------------------ through
void CrossBullet::Enabled() {
  BulletBase::Enabled();
  m_HasAttackList.clear();
}

void CrossBullet::Update() {
  if (m_Distance >= m_MaxDistance) return World::Destroy(object);
  m_Distance += Time::delta * m_Speed;
  object->Move(object->Forward() * m_Speed * Time::delta);
  for (SceneObject* hero : PreyIn(Circle{object->Position(), m_BulletWidth})) {
    // insert gives false for whoever is in the set already, so prey that stays inside the circle
    // for several frames is hurt once in a flight.
    if (!m_HasAttackList.insert(hero).second) continue;
    ShowEffect(m_HitEffect, object->Position(), kHitShows);
    if (m_IsDamage) Hurt(*hero, m_Damage);
    if (!m_IsCross) return World::Destroy(object);
  }
}

// ------------------------------------------------------------------------------------ explodes
void BoomBullet::Init() {
  BulletBase::Init();
  if (!m_Target || !m_IsParabola) return;
  const auto miss = [this] { return Chance::Float(-m_ParabolaPointOffset, m_ParabolaPointOffset); };
  const float x = miss(), z = miss();
  m_Lob = {.target = m_Target->Position() + vec3(x, 0, z),
           .lead = object->Position() + kUp * m_ParabolaHeight,
           .speed = m_Speed};
  // The miss is drawn before this, so the circle marks the real landing place, and it is given the
  // time that the flight takes.
  ShowDanger(Circle{m_Lob.target, m_BoomRange}, m_Lob.Seconds(object->Position()));
}

void BoomBullet::Update() {
  // FliesOn moves the bullet as well as testing it, so it must run once a frame and only for level
  // flight; the arc is moved below.
  const bool arrives = m_IsParabola ? m_Lob.IsThere(object->Position(), Time::delta) : !FliesOn();
  if (arrives) return Boom();
  if (m_IsParabola) object->SetPosition(m_Lob.Next(object->Position(), Time::delta));
}

bool BoomBullet::FliesOn() {
  if (m_Distance >= m_MaxDistance) return false;
  m_Distance += Time::delta * m_Speed;
  object->Move(object->Forward() * m_Speed * Time::delta);
  return PreyIn(Circle{object->Position(), m_BulletWidth}).empty();
}

std::vector<SceneObject*> BoomBullet::HurtAll() const {
  if (!m_IsDamage || !m_SkillData) return {};
  std::vector<SceneObject*> heroes = PreyIn(Circle{object->Position(), m_BoomRange});
  for (SceneObject* hero : heroes) Hurt(*hero, m_SkillData->Attack);
  return heroes;
}

// Where it came down the ground may go on burning.
void BoomBullet::Boom() {
  HurtAll();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::单手炮boss_开炮);
  // Only a bullet in an arc whose skill has a Duration leaves burning ground. For the others this
  // is 0 and the hit effect just shows briefly.
  const float burns = m_IsParabola && m_SkillData ? m_SkillData->Duration : 0;
  if (burns <= 0) {
    ShowEffect(m_HitEffect, object->Position(), kHitShows);
  } else if (m_HitEffect) {
    SceneObject* ground = VesselPool::Instance().Instantiate(
        m_HitEffect->name, m_HitEffect, object->Parent(), object->Position(), kNoTurn);
    if (const auto area = ground->Get<TrailDamageCheckCatch>()) {
      area->Init(burns, m_SkillData->Attack, m_SkillData->Attack_Range, 0);
    } else {
      Error(Where(), "{}   这个技能不应该有持续时间", m_SkillData->ID);
      // An effect without the burning component would not be given its time by Init, so it is
      // removed here after the same number of seconds.
      World::Destroy(ground, burns);
    }
  }
  World::Destroy(object);
}

// --------------------------------------------------------------------------------------- dazes
void GiddinessBoomBullet::Update() {
  if (FliesOn()) return;
  // HurtAll returns nobody when there is no skill data or no damage, so m_SkillData is read in the
  // loop only when it is set.
  for (SceneObject* prey : HurtAll())
    if (const auto hero = prey->Get<RoleController>())
      hero->VertigoState(m_GiddinessBoomPrefab, m_SkillData->Duration);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::爆炸_闪光弹);
  ShowEffect(m_HitEffect, object->Position(), kHitShows);
  World::Destroy(object);
}

}  // namespace BossNew
