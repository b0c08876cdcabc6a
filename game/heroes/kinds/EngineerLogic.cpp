/*
 * Each call of Strike either lays one mine at the hero's feet or, once the skill is ready and
 * allowed, throws the whole batch instead. The mines get his values when they are made and then
 * act by themselves. Update only moves the cooldown on.
 */
#include "game/heroes/kinds/EngineerLogic.h"

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/kinds/EngineerSkillWeapon.h"
#include "game/heroes/kinds/EngineerWeapon.h"

REGISTER(EngineerLogic, RoleBase)

namespace {
constexpr float kBuildPause = 3;  // seconds
}

void EngineerLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  _skill_add_attack = SkillValue(EqSkill_Type::Attack);
  _skill_number = ToInt32(SkillValue(EqSkill_Type::Number));
}

// He needs nobody to aim at.
float EngineerLogic::Strike() {
  if (_skill._is_skill && _is_can_used_skill) {
    Skill();
    return kBuildPause;
  }
  SetRoleAction(RoleAnimationType::Attack);
  LayMine();
  return _role_data.Attack_Rate;
}

void EngineerLogic::LayMine() {
  SceneObject* mine = World::Instantiate(_weapon_obj, object->Position());
  // The mine copies blast and attack now; later changes to the hero don't reach it.
  mine->Get<EngineerWeapon>()->SetWeaponData(_role_data);
  if (_bullet_parent) mine->SetParent(_bullet_parent);
}

void EngineerLogic::Skill() {
  OpenSkill();
  ReportSkill(RoleType::Role_Engineer);
  PlaySkillEffectSound(Male);
  _skill.Restart();
  for (int i = 0; i < _skill_number; i++) {
    auto mine =
        World::Instantiate(_skill_weapon_obj, object->Position())->Get<EngineerSkillWeapon>();
    // All start at the same spot; this call throws each to a landing place of its own.
    mine->SetWeaponData(_role_data);
    mine->_add_attack = _skill_add_attack;
  }
}
