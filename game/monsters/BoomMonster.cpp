/*
 * Puts a fuse between a zombie's death and its end. MonsterDie runs the base's dying and starts
 * Tick, which warns and flashes for 1.5 seconds, hides the figure and calls Blow; that either
 * hurts the prey in range once or leaves burning ground.
 */
#include "game/monsters/BoomMonster.h"

#include "engine/navigation/Agent.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/render/Figure.h"
#include "engine/render/Marks.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/effects/VesselPool.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/monsters/Prey.h"
#include "game/monsters/TrailDamageCheckCatch.h"

REGISTER(BoomMonster, CommonMonsterBase)

namespace {
constexpr float kTicks = 1.5f, kBlink = .25f;  // seconds
constexpr float kBlastIsGone = 5;
constexpr float kSlowed = .7f;
}  // namespace

// Passes true for _no_boom whatever the caller asked, and answers false, as the burst is still to
// come.
bool BoomMonster::MonsterDie(RoleType _type, bool) {
  CommonMonsterBase::MonsterDie(_type, true);
  // The body has to stay up until the bomb goes off.
  CancelCalls(&CommonMonsterBase::DieSink);
  _mesh_agent->Enable(false);
  StartRoutine(&BoomMonster::Tick);
  return false;
}

Routine BoomMonster::Tick() {
  if (m_BoomReadyEffect) {
    m_BoomReadyEffect->Show(true);
    if (Zone* danger = m_BoomReadyEffect->Get<Zone>()) danger->fills = kTicks;
  }
  CallRepeating(&BoomMonster::Flash, 0, kBlink);
  co_await Seconds(kTicks);
  CancelCalls(&BoomMonster::Flash);
  if (m_BoomReadyEffect) m_BoomReadyEffect->Show(false);
  // The figure alone goes; the object still places the blast and carries its sound.
  _figure->Enable(false);
  Blow();
}

void BoomMonster::Blow() {
  // An attack of 40 times 2.5 gives 100, for the one hit or for the ground.
  const int64_t damage = ToInt64(m_BoomMultiplier * static_cast<float>(_attack_number));
  if (!m_IsSustainedInjury)
    for (SceneObject* hero : PreyIn(Circle{object->Position(), m_BoomRange})) Hurt(*hero, damage);
  EffectSoundManager::PlaySingleMusic3D(EffectSoundType::爆炸_中, _audio);
  if (!m_BoomEffectPrefab) return;
  // Burning ground goes back to the pool by itself.
  SceneObject* blast = VesselPool::Instance().Instantiate(
      m_BoomEffectPrefab->name, m_BoomEffectPrefab, AllBullet(), object->Position() + kUp, kNoTurn,
      true, m_IsSustainedInjury ? -1 : kBlastIsGone);
  auto ground = blast->Get<TrailDamageCheckCatch>();
  if (m_IsSustainedInjury && ground)
    ground->Init(m_BoomEffectDuration, damage, m_BoomRange, kSlowed);
}
