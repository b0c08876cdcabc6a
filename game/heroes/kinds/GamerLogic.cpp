#include "game/heroes/kinds/GamerLogic.h"

#include <utility>

#include "engine/object/World.h"
#include "game/foundation/tables/ReadRoleSkillData.h"
#include "game/heroes/kinds/GamerUAV.h"

REGISTER(GamerLogic, RoleBase)

void GamerLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  const DataStruct::RoleSkillStruct& skill = SkillRow();
  _skill_UAV_number = skill.Number;
  _skill_add_attack = skill.Attack * .01f + 1;
  const int drones = 1 + (_is_can_used_skill ? _skill_UAV_number : 0);
  for (int i = 0; i < drones; i++) LaunchDrone();
}

void GamerLogic::LaunchDrone() {
  const vec3 above = object->Position() + kUp * GamerUAV::kHeight;
  auto drone = World::Instantiate(_weapon_obj, above, kNoTurn, object->Parent())->Get<GamerUAV>();
  drone->_move_target = object;
  drone->SetWeaponData(_role_data);
  drone->_add_attack = _skill_add_attack;
  _UAV_list.push_back(drone);
}

// His skill lasts as long as he does: it is announced at the first enemy.
void GamerLogic::StartAttack() {
  RoleBase::StartAttack();
  if (_is_can_used_skill && !std::exchange(hasOpened_, true)) OpenSkill();
}

void GamerLogic::RoleDeath() {
  RoleBase::RoleDeath();
  for (const Ref<GamerUAV>& drone : _UAV_list)
    if (drone) drone->UAVDeath();
}
