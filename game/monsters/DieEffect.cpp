/*
 * Spawns shards in Started, moves them together in Update and hurts a player who touches one.
 * SetAttack has to come before Started, which copies the attack into each shard.
 */
#include "game/monsters/DieEffect.h"

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/time/Chance.h"
#include "game/monsters/Prey.h"

REGISTER(DieEffectSub, Component)
REGISTER(DieEffect, Component)

void DieEffectSub::TriggerEnter(SceneObject& other) {
  if (other.HasTag("Player")) Hurt(other, m_Attack);
}

void DieEffect::SetAttack(int64_t attack) {
  m_Attack = ToInt64(m_AttackMultiplier * static_cast<float>(attack));
}

// The bound is drawn anew for every shard: many are rare.
void DieEffect::Started() {
  while (static_cast<int>(m_Effects.size()) < Chance::Int(m_MinEffectCount, m_MaxEffectCount)) {
    const quat way = AngleAxis(static_cast<float>(Chance::Int(0, 360)), kUp);
    SceneObject* shard = World::Instantiate(m_Effect, object->Position() + kUp, way, object);
    shard->Add<DieEffectSub>()->SetAttack(m_Attack);
    m_Effects.push_back(shard);
  }
}

// One distance is kept for all shards: with the defaults, 25 units at 5 per second, they end after
// about 5 seconds. A shard may be gone earlier, hence the check.
void DieEffect::Update() {
  if (m_NowDistance > m_Distance) return World::Destroy(object);
  const float step = m_Speed * Time::delta;
  for (SceneObject* shard : m_Effects)
    if (shard) shard->Move(shard->Forward() * step);
  m_NowDistance += step;
}
