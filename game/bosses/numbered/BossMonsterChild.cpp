/*
 * Gives a boss two ways to fight, chosen by CurrentBossWeaponState. With the sword, reach and blow
 * are those of BossMonster. With the bow he turns to his prey behind a red lane, and the clip then
 * calls State1Attack, which sends off a Boss9_Weapon. UpdateHp brings in further skills as life
 * goes down.
 */
#include "game/bosses/numbered/BossMonsterChild.h"

#include "engine/audio/AudioSource.h"
#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "game/bosses/numbered/SkillBase.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/RoleController.h"

REGISTER(BossMonsterChild, BossMonster)
REGISTER(Boss9_Weapon, StraightShot)

namespace {
constexpr float kArrowWidth = .8f;  // of the red lane, to either side
constexpr float kChest = 2;         // units above the feet
}  // namespace

// The one he has chosen stays his prey while he runs faster, as long as it lives.
void BossMonsterChild::DetectionTarget() {
  // A prey without a RoleController gives null here, so the search for a nearer one goes on even
  // during a blow.
  const RoleController* hero = PlayerRoleTarget ? PlayerRoleTarget->Get<RoleController>() : nullptr;
  if (CurrentBossState == BossState::Normal || !hero || hero->_is_death)
    BossMonster::DetectionTarget();
}

bool BossMonsterChild::MayWalk() const {
  return CurrentBossState == BossState::StopSkill || BossMonster::MayWalk();
}

float BossMonsterChild::StrikesAt() const {
  return CurrentBossWeaponState == BossWeaponState::Sword ? baseAttribute.Attack_Range
                                                          : Arrow_AttackRange;
}

void BossMonsterChild::OnAttackAnimationStart() {
  if (CurrentBossWeaponState == BossWeaponState::Sword)
    BossMonster::OnAttackAnimationStart();
  else
    Aim(*WeawponLaunch, Boss9_Weapon::WeaponFlyDes, kArrowWidth, "State1Attack");
}

void BossMonsterChild::State1Attack() {
  // The prey may have gone since the clip began; then no arrow leaves.
  if (!PlayerRoleTarget) return;
  ShootParticle->Play();
  SceneObject* arrow =
      World::Instantiate(WeawponPrefab, WeawponLaunch->Position(), kNoTurn, AllBullet());
  // The way is measured from the arrow's own place, so it has to stand at the muzzle first.
  arrow->Get<Boss9_Weapon>()->SetSkillData(baseAttribute, PlayerRoleTarget->Position());
}

void BossMonsterChild::UpdateHp(int64_t Value) {
  // Hits after death stop here, so the death sound plays once. The flag is read again below
  // because the base call may set it.
  if (_is_death) return;
  BossMonster::UpdateHp(Value);
  if (_is_death) {
    EffectSoundManager::PlaySingleMusic3D(EffectSoundType::boss死亡2, Get<AudioSource>());
    return;
  }
  for (SkillBase* skill : CurrentLoadSkills)  // in escapes he comes back without them
    if (skill->skillData.HP_Pro >= Life()) skill->IsSkillActive = true;
}

void Boss9_Weapon::SetSkillData(const DataStruct::MosterBaseAttribute& boss, vec3 target) {
  // Launch takes a way, not a place. From height 3 to feet at height 0 the arrow drops 1 unit, as
  // it aims 2 above them.
  Launch(target + kUp * kChest - object->Position(), WeaponFlyDes, boss.Attack);
}
