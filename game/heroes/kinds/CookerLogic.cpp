#include "game/heroes/kinds/CookerLogic.h"

#include "engine/object/World.h"
#include "engine/platform/AtQuit.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundType.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"

REGISTER(CookerLogic, RoleBase)
AT_QUIT(CookerLogic::_run = {{CookerLogic::_run._skill_cd}})

namespace {
constexpr float kSkillPause = 1, kThrowShows = 1;  // seconds
}

void CookerLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  _skill_speed = 1 + SkillValue(EqSkill_Type::Speed);
  _skill_time = SkillValue(EqSkill_Type::Time);
  _run.OfferTo(*this);
}

float CookerLogic::Strike() {
  if (_run.IsReadyFor(*this)) {
    UsedSkill();
    return kSkillPause;
  }
  Throw();
  return _role_data.Attack_Rate;
}

void CookerLogic::Throw() {
  _animator->SetAttackAnimationSpeed(_animator->GetAnimationTime(RoleAnimationType::Attack) /
                                     _role_data.Attack_Rate);
  SetRoleAction(RoleAnimationType::Attack);
  PlayShot(EffectSoundType::飞刀);
  if (!_launch_target_point) return;
  const SceneObject* knife = Fire(_launch_point);
  ShowEffect(ShootParticle, _launch_point->Position(), kThrowShows, knife->Rotation());
}

void CookerLogic::UsedSkill() {
  OpenSkill();
  _run.Restart();
  for (RoleController* hero : SoldierMgr::Squad()) hero->SlowDownBySpeed(_skill_time, _skill_speed);
  ReportSkill(RoleType::Role_Cook);
}
