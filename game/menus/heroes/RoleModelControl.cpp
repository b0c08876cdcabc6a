#include "game/menus/heroes/RoleModelControl.h"

#include "engine/animation/Animator.h"
#include "engine/render/Figure.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/RolesDataManage.h"

REGISTER(RoleModelControl, Component)

namespace {
constexpr float kWithoutClip = 0.2f;  // seconds

const char* ClipOf(int move) {
  return move == RoleModelControl::ChangeWeapon ? "changeWeapon1"
         : move == RoleModelControl::LevelUp    ? "levelup"
                                                : "idle";
}

bool HasTwoGuns(DataStruct::RoleType hero) {
  const int weapon = Heroes().GetRoleAddEqData(hero).Weapon_Level;
  return hero == DataStruct::RoleType::Role_MachineGun && (weapon == 4 || weapon == 8);
}
}  // namespace

void RoleModelControl::InitRoleModel() {
  Bones_List = UIDatamManager::GetRoleModel(roleType, 1);
  _one_weapon = UIDatamManager::GetRoleModelAnimatorControl(roleType);
  Animator& moves = *Get<Animator>();
  if (moves.graph != _one_weapon) moves.SetGraph(_one_weapon);  // he may be dressed in mid-air
  _cahngeweapon_length = GetChangeWeapon(ChangeWeapon);
}

void RoleModelControl::InitMaterial() {
  for (Figure* figure : object->AllBelow<Figure>()) {
    figure->SetMaterial(_role_material);
    Material& look = figure->OwnMaterial();
    look.SetColor("_MainColor", {1, 1, 1, 1});
    look.SetColor("_LightCol", {1, 1, 1, 1});
    look.SetFloat("_Saturation", 1);
    look.SetFloat("_Brightness", 1.2f);
    look.SetFloat("_Contrast", 1.2f);
  }
}

void RoleModelControl::PlayAnimal(int move) {
  Get<Animator>()->Play(move == ChangeWeapon && HasTwoGuns(roleType) ? "changeWeapon2"
                                                                     : ClipOf(move));
}

float RoleModelControl::GetChangeWeapon(int move) const {
  const float length = Get<Animator>()->Length(ClipOf(move));
  return length > 0 ? length : kWithoutClip;
}
