#include "game/heroes/kinds/ScoutLogic.h"

#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundType.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/monsters/MonsterBase.h"

REGISTER(ScoutLogic, RoleBase)

namespace {
constexpr int kShotsToMark = 5;
constexpr float kMarkShows = 5;  // seconds
constexpr float kZombieMarkSize = 3, kBossMarkSize = 5;
constexpr float kOverZombie = 3.4f, kOverBar = 1.6f;  // units: no crowd hides it there
}  // namespace

void ScoutLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  _skill_buff_time = SkillValue(EqSkill_Type::Time);
  _skill_buff_attack = SkillValue(EqSkill_Type::Attack);
}

float ScoutLogic::GetSkillPro() { return static_cast<float>(_repeatedAttack) / kShotsToMark; }

float ScoutLogic::Strike() {
  if (_launch_target_point) {
    CountShot();
    Fire(_launch_point);
    SetRoleAction(RoleAnimationType::Attack);
    ShootParticle->Play();
    PlayShot(EffectSoundType::武器_手枪);
  }
  return _role_data.Attack_Rate;
}

void ScoutLogic::CountShot() {
  if (_launch_target_point != _last_target || !_is_can_used_skill) {
    _repeatedAttack = 0;
    _last_target = _launch_target_point;
  } else if (++_repeatedAttack == kShotsToMark) {
    _repeatedAttack = 0;
    AddBuffByObj();
    ReportSkill(RoleType::Role_Scout);
  }
}

void ScoutLogic::AddBuffByObj() {
  OpenSkill();
  const auto enemy = _last_target->Get<Enemy>();
  const auto boss = _last_target->Get<MonsterBase>();
  const float height = boss && boss->_blood_obj
                           ? boss->_blood_obj->Position().y - _last_target->Position().y + kOverBar
                           : kOverZombie;
  SceneObject* mark = ShowEffectOn(*_last_target, _buff_effect, kMarkShows, kUp * height);
  mark->SetScale(boss ? kBossMarkSize : kZombieMarkSize);
  enemy->AddBuffByObj(mark);
  enemy->DeepenDamage(1 + _skill_buff_attack, _skill_buff_time);
}
