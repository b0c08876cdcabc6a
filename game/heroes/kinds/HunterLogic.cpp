/*
 * Decides at each strike between three attacks: a trap if one may be laid, else a fan of arrows if
 * it is ready, else a single shot. Strike returns the seconds until the next one. Update advances
 * the two cooldowns, and each starts again when its attack is used.
 */
#include "game/heroes/kinds/HunterLogic.h"

#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "engine/time/Chance.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/StraightBullets.h"
#include "game/heroes/kinds/HunterTrap.h"

REGISTER(HunterLogic, RoleBase)

namespace {
constexpr int kFanArrows = 3;
constexpr float kFanAngle = 30;  // degrees, from the first to the last
constexpr float kFanRange = 20, kFanSpeed = 100;
}  // namespace

void HunterLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  _tarp_show_time = SkillValue(EqSkill_Type::Time);
}

void HunterLogic::Update() {
  _trap.Advance();
  _scatter.Advance();
}

float HunterLogic::Strike() {
  if (_launch_target_point) {
    if (MayLayTrap()) {
      LayTrap();
      // The pause includes the skill animation, so the next attack does not cut it short.
      return _animator->GetAnimationTime(RoleAnimationType::Skill) + _role_data.Attack_Rate;
    }
    if (_scatter._is_skill)
      UsedScatterSkill();
    else
      Shoot();
  }
  return _role_data.Attack_Rate;
}

void HunterLogic::Shoot() {
  SetRoleAction(RoleAnimationType::Attack);
  PlayShot(EffectSoundType::弓箭);
  ShootParticle->Play();
  Fire(_launch_point);
}

void HunterLogic::UsedScatterSkill() {
  _scatter.Restart();
  SetRoleAction(RoleAnimationType::Attack);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::弓箭);
  ShootParticle->Play();
  for (const float heading : Fan(object->Euler().y, kFanAngle, kFanArrows)) {
    auto arrow = Fire(_scatter_obj, heading)->Get<StraightBullet>();
    // Range and speed are set on the arrow after firing, so these values hold for the fan and not
    // for single shots.
    arrow->_attack_range = kFanRange;
    arrow->_speed = kFanSpeed;
  }
}

// ---------------------------------------------------------------------------------------- traps
bool HunterLogic::MayLayTrap() {
  // Traps destroy themselves, so the gone ones are dropped first; otherwise they would count
  // towards the limit.
  std::erase_if(TempSkillObj, [](const Ref<SceneObject>& trap) { return !trap; });
  return _trap._is_skill && _is_can_used_skill &&
         static_cast<int>(TempSkillObj.size()) < MaxSkillTarpCount;
}

void HunterLogic::LayTrap() {
  OpenSkill();
  PlaySkillEffectSound(Female);
  auto trap = World::Instantiate(SkillPrefab, object->Position())->Get<HunterTrap>();
  // Time and kind have to be set before the trap's Started runs: it chooses the model and its end
  // by them.
  trap->TrapSustainTime = _tarp_show_time;
  trap->CurrentTrapType =
      Chance::Int(0, 2) == 0 ? HunterTrap::TrapType::Slow : HunterTrap::TrapType::Stop;
  TempSkillObj.push_back(trap->object);
  _trap.Restart();
  ReportSkill(RoleType::Role_Hunter);
}
