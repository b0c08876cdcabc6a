#include "game/heroes/kinds/ShotgunLogic.h"

#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundType.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/kinds/ShotgunWeapon.h"

REGISTER(ShotgunLogic, RoleBase)

namespace {
constexpr float kBlastEffectStays = 2;  // seconds
constexpr float kBlastReach = 10;       // units, as its effects are drawn
}  // namespace

void ShotgunLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  _skill_add_rate = SkillValue(EqSkill_Type::Rate) - 1;
  _skill_add_range = SkillValue(EqSkill_Type::Range);
}

float ShotgunLogic::Strike() {
  if (_launch_target_point) {
    if (_skill._is_skill && _is_can_used_skill)
      UsedSkill();
    else
      Blast();
  }
  return _role_data.Attack_Rate;
}

void ShotgunLogic::Blast() {
  const bool isFrenzy = _buff_effect && _buff_effect->IsVisible();
  if (const Ref<Particles>& effect = isFrenzy ? _frenzy_effect : _weapon_effect)
    ShowEffect(effect->object, _launch_point->Position(), kBlastEffectStays,
               object->Rotation())  // who bites him is nearer than the muzzle
        ->SetScale(_role_data.Attack_Distance / kBlastReach);
  auto gun = _weapon_obj->Get<ShotgunWeapon>();
  gun->SetWeaponData(_role_data);
  gun->HitMonster();
  SetRoleAction(RoleAnimationType::Attack);
  PlayShot(EffectSoundType::武器_霰弹枪);
}

void ShotgunLogic::UsedSkill() {
  OpenSkill();
  PlaySkillEffectSound(Male);
  _skill.Restart();
  if (_buff_effect) _buff_effect->Show(true);
  CallLater(&ShotgunLogic::HideBuff, _buff_time);
  _role_data.Attack_Distance += _skill_add_range;
  _role_data.Repel *= 2;
  _role_data.Attack_Rate *= 1 / (1 + _skill_add_rate);
  ReportSkill(RoleType::Role_Shotgun);
}

void ShotgunLogic::HideBuff() {
  if (_buff_effect) _buff_effect->Show(false);
  _role_data.Attack_Distance -= _skill_add_range;
  _role_data.Attack_Rate *= 1 + _skill_add_rate;
  _role_data.Repel *= 0.5f;
}
