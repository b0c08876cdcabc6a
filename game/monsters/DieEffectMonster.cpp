/*
 * Adds flying shards to a death that bursts. The base runs first, since its result decides whether
 * there are shards at all; a fall or an unset prefab leaves it at that.
 */
#include "game/monsters/DieEffectMonster.h"

#include "engine/audio/AudioSource.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/monsters/DieEffect.h"

REGISTER(DieEffectMonster, CommonMonsterBase)

namespace {
constexpr float kPartOfAttack = .5f;
constexpr float kShardsGone = 5;  // seconds
}  // namespace

bool DieEffectMonster::MonsterDie(RoleType _type, bool _no_boom) {
  const bool bursts = CommonMonsterBase::MonsterDie(_type, _no_boom);
  if (!bursts || !m_DieEffectPrefab) return bursts;
  SceneObject* shards =
      World::Instantiate(m_DieEffectPrefab, object->Position(), kNoTurn, AllBullet());
  // An attack of 100 gives 50 here, before DieEffect applies its own multiplier.
  shards->Get<DieEffect>()->SetAttack(ToInt64(kPartOfAttack * static_cast<float>(_attack_number)));
  World::Destroy(shards, kShardsGone);
  EffectSoundManager::PlaySingleMusic3D(EffectSoundType::破碎_玻璃, shards->Get<AudioSource>());
  return true;
}
