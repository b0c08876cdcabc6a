/*
 * Throwing runs in a routine of its own, while Update watches two cooldowns that serve the whole
 * squad. A list of boosted heroes remembers whose attack was raised and, while it is filled, holds
 * back both skills. Started handles the revive: the first joined hero of this kind to find the
 * flag set takes it, then protects the squad and throws enemies back.
 */
#include "game/heroes/kinds/FrozenLogic.h"

#include <utility>

#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"
#include "game/heroes/kinds/FrozenWeapon.h"
#include "game/heroes/kinds/Hudun_Logic.h"
#include "game/monsters/Enemy.h"

REGISTER(FrozenLogic, RoleBase)

namespace {
constexpr float kBetweenThrows = .2f;                // seconds
constexpr float kReviveShowBegins = .2f, kSafe = 3;  // seconds
constexpr float kRepelRange = 20, kRepelsBy = 12;    // units
}  // namespace

void FrozenLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  // A share on top: 0.25 makes a radius of 4 into 5. The two values below are static, so the last
  // hero set up decides them for all of this kind.
  _boomRange = 1 + SkillValue(EqSkill_Type::Range);
  _hfz_time = SkillValue(EqSkill_Type::Time);
  hp_Translate_Rate = SkillValue(EqSkill_Type::Shield);
}

// ------------------------------------------------------------------------------------ snow globes
void FrozenLogic::StartAttack() {
  // Set before the routine starts, which would otherwise end at once.
  is_attack = true;
  StartRoutine(&FrozenLogic::Attack);
}

Routine FrozenLogic::Attack() {
  while (is_attack) {
    if (_launch_target_point) {
      SetRoleAction(RoleAnimationType::Attack);
      for (int i = 0; i < grenade_Num; i++) {
        // The pause comes between throws, so three globes take 0.4 seconds, and Attack_Rate is
        // waited on top of that.
        if (i > 0) co_await Seconds(kBetweenThrows);
        // Asked again because the target can vanish during the pause.
        if (_launch_target_point) Throw();
      }
    }
    co_await Seconds(_role_data.Attack_Rate);
  }
}

void FrozenLogic::Throw() {
  const vec3 target = _launch_target_point->Position();
  ShootParticle->Play();
  auto globe = Fire(_launch_point)->Get<FrozenWeapon>();
  globe->SetWeaponData(_role_data);
  // Has to follow SetWeaponData, which overwrites the radius.
  globe->_attack_boom *= _boomRange;
  globe->SetTargetAndMove({target.x, 0, target.z});
  EffectSoundManager::PlayOwn(music);
}

// ---------------------------------------------------------------------------- skills for everybody
void FrozenLogic::Update() {
  // Both cooldowns move on even when the checks below hold the skills back.
  _shield.Advance();
  _boost.Advance();
  if (!is_attack || !_is_can_used_skill || !boosted_.empty()) return;  // one thing at a time
  // A second frozen hero waits: the first shield to break would end the others.
  if (_shield._is_skill && !World::First<Hudun_Logic>()) ShieldAll();
  if (_boost._is_skill) BoostAll();
}

void FrozenLogic::ShieldAll() {
  OpenSkill();
  for (RoleController* hero : SoldierMgr::Squad()) hero->Hudun(_hfz_time);
  _shield.Restart();
  ReportSkill(RoleType::Role_Doc);
}

void FrozenLogic::BoostAll() {
  for (RoleController* hero : SoldierMgr::Squad()) {
    if (!hero->_role_base) continue;  // he has just come
    hero->_role_base->MultiplyAttack(1 + attack_rate);
    hero->AddBuffByObj(_add_attack_effect, _skill_attackup_mantaintime);
    // Remembers exactly who was raised: a hero who joins during the boost is not lowered at its
    // end.
    boosted_.push_back(hero->_role_base);
  }
  CallLater(&FrozenLogic::EndBoost, _skill_attackup_mantaintime);
}

// Undoes the factor by its inverse: 1.25 times 0.8 is 1, so attack_rate must not change in
// between. Destroyed calls this too, or the squad would keep the boost for good. The cooldown
// starts only here, which makes a round of 4 + 20 = 24 seconds.
void FrozenLogic::EndBoost() {
  for (const Ref<RoleBase>& hero : boosted_)
    if (hero) hero->MultiplyAttack(1. / (1 + attack_rate));
  boosted_.clear();
  _boost.Restart();
}

// ----------------------------------------------------------------------------------- the revive
// One who drops in as the squad falls leaves it to those who come back.
void FrozenLogic::Started() {
  // The order matters: one who hasn't joined leaves the flag alone, and one who has clears it, so
  // the revive is shown once.
  if (!_is_join || !std::exchange(SoldierMgr::_is_revive, false)) return;
  EffectSoundManager::PlaySingleMusic(EffectSoundType::复活击退);
  SoldierMgr::_instance->SetReviveEffectObj(_revive_role_buffeffect_obj);
  CallLater(&FrozenLogic::SKill_FHZ, kReviveShowBegins);
  CallLater(&FrozenLogic::RepelAll, kReviveShowBegins);
}

void FrozenLogic::SKill_FHZ() {
  PlaySkillEffectSound(Female);
  for (RoleController* hero : SoldierMgr::Squad()) hero->Protect(fuhuozhao, kSafe);
  ReportSkill(RoleType::Role_Doc);
}

void FrozenLogic::RepelAll() {
  // Measured from where the squad is born, not from this hero.
  const vec3 from = SoldierMgr::_instance->_BirthPoint;
  for (SceneObject* enemy : LiveEnemiesWithin(from, kRepelRange))
    enemy->Get<Enemy>()->Repel(from, kRepelsBy, _revive_monster_buffeffect_obj);
}
