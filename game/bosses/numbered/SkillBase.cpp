#include "game/bosses/numbered/SkillBase.h"

#include "engine/animation/Animator.h"
#include "game/bosses/numbered/Spots.h"

REGISTER(SkillBase, Component)

void SkillBase::Created() {
  bossMonster = Get<BossMonster>();
  boss_Animator = Get<Animator>();
}

void SkillBase::Started() { CallRepeating(&SkillBase::Look, 0, start_.every); }

void SkillBase::Look() {
  BossMonster& boss = *bossMonster;
  if (!IsSkillActive) return;
  if (Tower()) boss.PlayerRoleTarget = Tower();
  if (!boss.PlayerRoleTarget || !boss.MayAttack() || IsSkillCD ||
      boss.CurrentBossState != BossState::Normal)
    return;
  if (IsInRange() && IsWayClear() && MayBegin()) Begin();
}

bool SkillBase::IsInRange() const {
  const float distance = glm::distance(object->Position(), Prey().Position());
  switch (start_.range) {
    case Range::Row:
      return distance <= skillData.Attack_Dis;
    case Range::RowNearer:
      return distance < skillData.Attack_Dis;
    case Range::Within:
      return distance <= start_.distance;
    case Range::Nearer:
      return distance < start_.distance;
    case Range::Beyond:
      return distance >= start_.distance;
    case Range::Any:
      return true;
  }
  return false;
}

bool SkillBase::IsWayClear() const {
  return !start_.looksPast || IsClear(object->Position(), Prey().Position(), *start_.looksPast);
}

void SkillBase::Begin() {
  bossMonster->StopMove();  // one more step would turn it away from its prey
  bossMonster->FaceTarget();
  if (start_.state) bossMonster->CurrentBossState = *start_.state;
  if (start_.clip) boss_Animator->Play(start_.clip);
  if (start_.trigger) boss_Animator->SetTrigger(start_.trigger);
  IsSkillCD = true;
  if (start_.rest == SkillStart::Rest::FromStart) Rest();
}

void SkillBase::Rest() {
  CallLater(&SkillBase::RecoverSkillCD, start_.coolDown > 0 ? start_.coolDown : skillData.CD_Time);
}

void SkillBase::BreakOff() {
  if (IsSkillCD && !IsCallPending(&SkillBase::RecoverSkillCD)) Rest();
}

void SkillBase::HitTarget(float radius, int64_t damage) {
  SceneObject* prey = bossMonster->PlayerRoleTarget;
  if (prey && glm::distance(object->Position(), prey->Position()) <= radius) Hurt(*prey, damage);
}
