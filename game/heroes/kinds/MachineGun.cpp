/*
 * Fires from one or two muzzles and, when the skill is ready, goes into a rage instead of
 * shooting. UsedSkill raises attack, pace, toughness, range and size, and HideBuff takes all of it
 * back after _buff_time. The size changes in a routine of its own, which GrowTo restarts for
 * either direction.
 */
#include "game/heroes/kinds/MachineGun.h"

#include <cmath>

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/render/Marks.h"
#include "engine/render/Particles.h"
#include "game/battle/HeroDamage.h"
#include "game/foundation/sound/EffectSoundType.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/RoleController.h"

REGISTER(MachineGun, RoleBase)

namespace {

constexpr float kRageSize = 1.8f, kMergeSize = 1.2f;  // times his own; for each merge
constexpr float kSizeStep = 0.1f;                     // seconds, and part of the way
constexpr float kStandingHeight = 0.4f;
constexpr float kTrailWidth = 1.5f;

}  // namespace

void MachineGun::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  if (_role_data.Weapon_Level == 4 || _role_data.Weapon_Level == 8) {
    is_two_weapon = true;
    // Two bullets leave at each shot, so each carries half: an attack of 100 becomes 50 and 50.
    _role_data.Attack = ToInt64(static_cast<float>(_role_data.Attack) * 0.5f);
  }
  // The table holds a whole factor, the field only what exceeds 1: 1.5 is kept as .5, and
  // UsedSkill multiplies by 1 + .5.
  _skill_add_attack = SkillValue(EqSkill_Type::Attack) - 1;
  _skill_add_reduction = SkillValue(EqSkill_Type::Defense);
}

void MachineGun::StartAttack() {
  ShowFire(true);
  RoleBase::StartAttack();
}

void MachineGun::StopAttack() {
  RoleBase::StopAttack();
  ShowFire(false);
}

void MachineGun::ShowFire(bool on) {
  if (_launch_effect) _launch_effect->object->Show(on);
  if (_launch_effect_2) _launch_effect_2->object->Show(on && is_two_weapon);
}

// A target may vanish between two shots; the next one is found while he goes on.
float MachineGun::Strike() {
  if (_launch_target_point) {
    if (_skill._is_skill && _is_can_used_skill)
      UsedSkill();
    else
      Shoot();
  }
  // Read after UsedSkill has halved it, so the faster pace begins with this very pause.
  return _role_data.Attack_Rate;
}

void MachineGun::Shoot() {
  PlayShot(EffectSoundType::武器_机枪1);
  SetRoleAction(RoleAnimationType::Attack);
  ShootFrom(_launch_point, _launch_effect);
  if (is_two_weapon) ShootFrom(_launch_point_2, _launch_effect_2);
}

void MachineGun::ShootFrom(SceneObject* muzzle, Particles* flame) {
  if (flame) flame->Play();
  // Follows the size he is growing to, not the one he has now: in a rage 1.8 * 1.5 = 2.7.
  if (auto trail = Fire(muzzle)->Below<Trail>()) trail->widthFactor = _end_size * kTrailWidth;
}

// --------------------------------------------------------------------------------------- rage
void MachineGun::UsedSkill() {
  ReportSkill(RoleType::Role_MachineGun);
  OpenSkill();
  PlaySkillEffectSound(Male);
  _skill.Restart();
  ShowIfThere(_buff_effect, true);
  // The cooldown of 38 seconds outlasts the rage, so one is taken back before the next begins.
  CallLater(&MachineGun::HideBuff, _buff_time);
  MultiplyAttack(1 + _skill_add_attack);
  _role_data.Attack_Rate *= 0.5f;
  _role_controller->_harm_reduction_pro = DamageFactor(1 - _skill_add_reduction);
  _role_controller->AddAttackRange(1 + _skill_add_range);
  GrowTo(kRageSize);
}

void MachineGun::HideBuff() {
  ShowIfThere(_buff_effect, false);
  // Each factor is the inverse of the one in UsedSkill, such as 1.25 and .8 for the range. A
  // change to one needs the same in the other, and the shares must stay as they were when the rage
  // began.
  MultiplyAttack(1. / (1 + _skill_add_attack));
  _role_data.Attack_Rate *= 2;
  _role_controller->_harm_reduction_pro = DamageFactor();
  _role_controller->AddAttackRange(1 / (1 + _skill_add_range));
  GrowTo(RestingSize());
}

float MachineGun::RestingSize() const {
  // Level 1 gives 1, level 2 gives 1.2, level 3 gives 1.44.
  return std::pow(kMergeSize, static_cast<float>(_role_controller->_role_synthesis_level - 1));
}

void MachineGun::GrowTo(float size) {
  // Starts from the size he has now, so a change cut off halfway goes on without a jump. The old
  // routine is stopped because two would both set the scale.
  _start_size = _role_controller->object->Scale().x;
  _end_size = size;
  StopRoutine(&MachineGun::ChangeSize);
  StartRoutine(&MachineGun::ChangeSize);
}

// A merge on the way back gives him a new size to come back to.
Routine MachineGun::ChangeSize() {
  SceneObject& unit = *_role_controller->object;
  const float change = _end_size - _start_size;
  const bool shrinks = _end_size != kRageSize;
  int level = _role_controller->_role_synthesis_level;
  // Ten steps of a tenth take about a second: from 1 to 1.8 the first gives 1.08. The last step
  // sets _end_size itself, so the exact comparison is met and the loop ends.
  for (float part = 0; unit.Scale().x != _end_size;) {
    if (shrinks && level != _role_controller->_role_synthesis_level) {
      level = _role_controller->_role_synthesis_level;
      // Only the goal changes; the steps between keep to the old line, and the last one lands on
      // the new size.
      _end_size = RestingSize();
    }
    part += kSizeStep;
    if (part < 1) {
      unit.SetScale(_start_size + part * change);
    } else {
      unit.SetScale(_end_size);
      const vec3 place = unit.Position();
      if (shrinks) unit.SetPosition({place.x, kStandingHeight, place.z});
    }
    co_await Seconds(kSizeStep);
  }
}
