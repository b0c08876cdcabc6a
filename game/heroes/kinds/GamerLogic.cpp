#include "game/heroes/kinds/GamerLogic.h"

#include <utility>

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/kinds/GamerUAV.h"

REGISTER(GamerLogic, RoleBase)

void GamerLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  _skill_UAV_number = ToInt32(SkillValue(EqSkill_Type::Number)) - 1;
  _skill_add_attack = SkillValue(EqSkill_Type::Attack);
  LaunchDrone();
  for (int i = 0; _is_can_used_skill && i < _skill_UAV_number; i++)
    LaunchDrone()._rotate_target->Show(false);  // until SendAll
  launched_ = _UAV_list.size();
}

GamerUAV& GamerLogic::LaunchDrone() {
  const vec3 above = object->Position() + kUp * GamerUAV::kHeight;
  auto drone = World::Instantiate(_weapon_obj, above, kNoTurn, object->Parent())->Get<GamerUAV>();
  drone->Follow(*this);
  _UAV_list.push_back(drone);
  return *drone;
}

// A second gamer merges into him: their drones fly on together.
void GamerLogic::TakeOver(RoleBase& comrade) {
  for (const Ref<GamerUAV>& drone :
       std::exchange(static_cast<GamerLogic&>(comrade)._UAV_list, {})) {
    if (!drone) continue;
    drone->Follow(*this);
    _UAV_list.push_back(drone);
    if (hasOpened_) drone->FlyOut();
  }
}

// Those who came with a comrade share what his star is worth: it makes him as much stronger as it
// makes any hero.
int64_t GamerLogic::DroneAttack() const {
  const float share = static_cast<float>(launched_) / static_cast<float>(_UAV_list.size());
  return ToInt64(static_cast<float>(_role_data.Attack) * _skill_add_attack * share);
}

// Not on his parachute. After an escape only his model goes on, and his drones with it.
bool GamerLogic::IsOnGuard() const {
  return _role_controller->IsRunning() && !_role_controller->_is_land &&
         (_is_join || !_role_controller->_is_no_attack);
}

void GamerLogic::StartAttack() {
  RoleBase::StartAttack();
  SendAll();
}

// His skill lasts as long as he does: it begins at the first enemy.
void GamerLogic::SendAll() {
  if (std::exchange(hasOpened_, true)) return;
  if (_is_can_used_skill) OpenSkill();  // not who guards the exit
  for (const Ref<GamerUAV>& drone : _UAV_list)
    if (drone) drone->FlyOut();
}

void GamerLogic::RoleDeath() {
  RoleBase::RoleDeath();
  for (const Ref<GamerUAV>& drone : _UAV_list)
    if (drone) drone->UAVDeath();
}
