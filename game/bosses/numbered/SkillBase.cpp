/*
 * Decides when a boss's skill begins and keeps its cool-down. Each skill looks for itself on a
 * repeating timer, and of those that are ready only the last in the boss's list begins. Begin sets
 * IsSkillCD, and Rest books the call of RecoverSkillCD that clears it. The remaining methods serve
 * the skills built on this class: where a leap lands, how hard a blow is, whom it hits.
 */
#include "game/bosses/numbered/SkillBase.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/object/Numbers.h"
#include "engine/physics/Physics.h"
#include "game/bosses/numbered/Spots.h"

REGISTER(SkillBase, Component)

void SkillBase::Created() {
  bossMonster = Get<BossMonster>();
  boss_Animator = Get<Animator>();
}

void SkillBase::Started() { CallRepeating(&SkillBase::Look, 0, start_.every); }

// Its last skills come first: it learns them late, and some fights are short.
void SkillBase::Look() {
  BossMonster& boss = *bossMonster;
  // The timer runs from Started on, also for a skill that its boss has not come to yet.
  if (!IsSkillActive) return;
  if (Tower()) boss.PlayerRoleTarget = Tower();
  if (!boss.PlayerRoleTarget || !boss.MayAttack() || boss.CurrentBossState != BossState::Normal)
    return;
  // If the second and third of three skills are ready, the looks of the first two end here, and
  // the third begins in its own look.
  const auto last = std::find_if(boss.skills.rbegin(), boss.skills.rend(),
                                 [](const Ref<SkillBase>& skill) { return skill->IsReady(); });
  if (last != boss.skills.rend() && *last == this) Begin();
}

// Needs a target, which Look has checked. The looks of the other skills call this too, so a
// MayBegin override must not change anything. It is asked last, when all else fits.
bool SkillBase::IsReady() {
  return IsSkillActive && !IsSkillCD && IsInRange() && IsWayClear() && MayBegin();
}

// At exactly 15 with a `distance` of 15, Within and Beyond hold and Nearer does not.
bool SkillBase::IsInRange() const {
  const float distance = bossMonster->ToTarget();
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
  // The optional itself is tested, not its value: a looksPast of 0 still looks, just no farther
  // than the prey.
  return !start_.looksPast || IsClear(object->Position(), Prey().Position(), *start_.looksPast);
}

void SkillBase::Begin() {
  bossMonster->StopMove();  // one more step would turn it away from its prey
  bossMonster->FaceTarget();
  if (start_.state) bossMonster->CurrentBossState = *start_.state;
  if (start_.clip) boss_Animator->Play(start_.clip);
  if (start_.trigger) boss_Animator->SetTrigger(start_.trigger);
  // Set for FromEnd too; it then stays set until the skill calls Rest() or is broken off.
  IsSkillCD = true;
  if (start_.rest == SkillStart::Rest::FromStart) Rest();
}

void SkillBase::Rest() {
  CallLater(&SkillBase::RecoverSkillCD, start_.coolDown > 0 ? start_.coolDown : skillData.CD_Time);
}

// A FromEnd skill that is broken off before its own Rest() would stay in cool-down for good. The
// pending check keeps a cool-down that already runs from being booked twice.
void SkillBase::BreakOff() {
  if (IsSkillCD && !IsCallPending(&SkillBase::RecoverSkillCD)) Rest();
}

bool SkillBase::HasRoomAt(vec3 place) const {
  std::vector<SceneObject*> others;
  Physics::Sphere(place, Get<Agent>()->radius * object->Scale().x, "MonsterBoss", others);
  // The boss's own body may be among those found and does not count; nobody found means room.
  return std::ranges::all_of(others, [this](SceneObject* one) { return one == object; });
}

vec3 SkillBase::LandsAt() const {
  const vec3 here = object->Position(), prey = Prey().Position(), way = prey - here;
  if (&Prey() != Tower()) return prey;
  // On the straight line to the tower, short of it by kBeforeWalls and at the boss's own height.
  const vec3 nearest =
      here + Normalized({way.x, 0, way.z}) * (bossMonster->ToTarget() - BossMonster::kBeforeWalls);
  // Swings that place round the tower at an unchanged distance, smallest turns first and to both
  // sides. If all seven are taken, it lands on the straight one anyway.
  for (const float turn : {0, 30, -30, 60, -60, 90, -90}) {  // round the walls
    const vec3 place = prey + AngleAxis(turn, kUp) * (nearest - prey);
    if (HasRoomAt(place)) return place;
  }
  return nearest;
}

// The plain blow times the ratio of the two table rows: 300 with rows of 150 and 100 gives 450.
// The plain row's Attack must not be 0.
int64_t SkillBase::Blow() const {
  const auto& skill = ReadBossSkillTable::_Instance->AllBossSkillDataDic.At(skillData.ID);
  const auto& plain = ReadMonsterTable::_Instance->GetDataByID(bossMonster->baseAttribute.ID);
  return ToInt64(static_cast<double>(bossMonster->AttackNumber) *
                 static_cast<double>(skill.Attack) / static_cast<double>(plain.Attack));
}

void SkillBase::HitTarget(float radius, int64_t damage) {
  // The prey may be gone by the time the clip's event comes, and Prey() must not be called without
  // one.
  if (bossMonster->PlayerRoleTarget && bossMonster->ToTarget() <= radius) Hurt(Prey(), damage);
}
