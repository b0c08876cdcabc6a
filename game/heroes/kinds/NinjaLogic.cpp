/*
 * Throws darts at the target, counts the throws for an extra shuriken, and sends a shadow when the
 * skill is ready. The shadow takes the place of a throw and so does not count as one. Throw and
 * both skills read the target's position, so they rely on Strike having checked that there is one.
 */
#include "game/heroes/kinds/NinjaLogic.h"

#include "engine/object/Numbers.h"
#include "engine/time/Chance.h"
#include "game/foundation/sound/EffectSoundType.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/kinds/NinjaShadow.h"
#include "game/heroes/kinds/NinjaSkillWeapon.h"

REGISTER(NinjaLogic, RoleBase)

// What he learned makes every blow of his harder, not only the skill.
void NinjaLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  _skill._skill_cd = std::max(1.f, SkillValue(EqSkill_Type::CD));
  // Written into _role_data, so the shadow, which receives that data in Skill_1, strikes with the
  // raised attack too.
  _role_data.Attack =
      ToInt64(SkillValue(EqSkill_Type::Attack) * static_cast<float>(_role_data.Attack));
}

float NinjaLogic::Strike() {
  if (_launch_target_point) {
    SetRoleAction(RoleAnimationType::Attack);
    if (_skill._is_skill && _is_can_used_skill)
      Skill_1();
    else
      Throw();
  }
  return _role_data.Attack_Rate;
}

void NinjaLogic::Throw() {
  for (int i = 0; i < _launch_number; i++) {
    const vec2 aside = Chance::InCircle();
    // Each dart aims at its own random point around the target, at the target's height.
    Fire(_weapon_obj, _launch_point->Position(),
         _launch_target_point->Position() + vec3(aside.x, 0, aside.y));
  }
  // Counts throws, not darts: the tenth brings the counter from 9 to 10, resets it and adds the
  // shuriken to the darts already thrown.
  if (++_skill_attack_number >= _skill_attack_max_number) {
    _skill_attack_number = 0;
    Skill_0();
  }
  PlayShot(EffectSoundType::飞镖);
}

void NinjaLogic::Skill_0() {
  Fire(_skill_0_obj, _launch_point->Position(), _launch_target_point->Position())
      ->Get<NinjaSkillWeapon>()
      ->_Ninja_Obj = _role_controller.get();
}

void NinjaLogic::Skill_1() {
  OpenSkill();
  ReportSkill(RoleType::Role_Ninja);
  PlaySkillEffectSound(Female);
  _skill.Restart();
  const vec3 from = _launch_point->Position(), target = _launch_target_point->Position();
  auto shadow = Fire(_skill_1_obj, from, target)->Get<NinjaSkillMove>();
  shadow->SetWeaponData(_role_data);
  // The end takes its height from the start, so the shadow flies level even if the target stands
  // higher or lower.
  shadow->SetPoint(from, {target.x, from.y, target.z});
}
