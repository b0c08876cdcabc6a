#include "game/bosses/pieces/DashSkills.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(SprintAttackSkill, BossSkillBase)
REGISTER(MoveAttackSkill, BossSkillBase)

namespace {
constexpr float kSteers = 5;       // a second: this part of what is missing
constexpr float kShoves = .4f;     // within this part of its reach
constexpr float kTurns = 15;       // a second
constexpr float kTurnLasts = .5f;  // seconds
constexpr float kStep = .6f;       // units, on the way of a lunge
constexpr int kMostSteps = 30;
}  // namespace

// ------------------------------------------------------------------------------------- charge
void SprintAttackSkill::PlaySkill() {
  Clip().m_IsSelfOriginPoint = true;
  Clip().m_MoveSpeed = m_BossController->baseAttribute.Run_Speed * m_SprintOffset;
  BossSkillBase::PlaySkill();
}

// A lane before its feet, as long as its first clip winds up.
void SprintAttackSkill::Announce() {
  const Animator& animator = *m_BossController->boss_Animator;
  const Box lane = Ahead(*m_BossController->object, data.Attack_Dis, data.Attack_Width / 2);
  m_BossController->Warn(lane, animator.Length(animator.State()), true);
}

void SprintAttackSkill::Update() {
  CoolDown();
  if (!IsActive()) return;
  Steer();
  Shove();
}

void SprintAttackSkill::Steer() const {
  if (!Target()) return;
  SceneObject& boss = *m_BossController->object;
  Clip().m_TargetPoint = Target()->Position();
  const vec3 way = Clip().m_TargetPoint - boss.Position();
  const vec3 forward = Slerp(boss.Forward(), way, Time::delta * kSteers);
  boss.SetForward({forward.x, 0, forward.z});
}

void SprintAttackSkill::Shove() const {
  const SceneObject& boss = *m_BossController->object;
  const vec3 step = boss.Forward() * Clip().m_SpeedOffset * Clip().m_MoveSpeed * Time::delta;
  for (SceneObject* hero : PreyIn(Circle{boss.Position(), data.Attack_Range * kShoves}))
    if (const auto body = hero->Get<CharacterCapsule>()) body->Move(step);
}

// -------------------------------------------------------------------------------------- lunge
void MoveAttackSkill::PlaySkill() {
  Clip().m_SkillAction = [this] { StartRoutine(&MoveAttackSkill::TurnToTarget); };
  Clip().m_IsSelfOriginPoint = true;
  Clip().m_MoveSpeed = m_BossController->baseAttribute.Run_Speed * m_SprintSpeed;
  Clip().m_TargetPoint = Target()->Position();
  BossSkillBase::PlaySkill();
}

// Where the lunge will end: who leaves in time is not hit. Walls stop it or turn it aside, so its
// way is found now, step by step, and it keeps to that.
void MoveAttackSkill::Announce() {
  std::vector<vec3>& path = Clip().m_Path;
  path = {m_BossController->object->Position()};
  for (int step = 0; step < kMostSteps; step++) {
    const vec3 here = path.back(), way = Clip().m_TargetPoint - here;
    if (glm::length(way) <= kStep + SkillAnimator::kStopsBefore) break;
    path.push_back(Navigation::StraightOn(here, here + Normalized({way.x, 0, way.z}) * kStep));
  }
  m_BossController->Warn(Reach(), BlowEvent());
}

Cone MoveAttackSkill::Reach() const {
  return {Clip().m_Path.back(), m_BossController->object->Forward(), data.Attack_Range, m_HitAngle};
}

void MoveAttackSkill::Update() {
  CoolDown();
  if (!IsActive() || !m_IsLookAt || !Target()) return;
  Clip().m_TargetPoint = Target()->Position();
  LookAtTarget();
}

Routine MoveAttackSkill::TurnToTarget() {
  for (const double end = Time::now + kTurnLasts; Time::now < end && Target();) {
    SceneObject& boss = *m_BossController->object;
    const vec3 way = Normalized(Target()->Position() - boss.Position());
    const vec3 forward = Lerp(boss.Forward(), way, Time::delta * kTurns);
    boss.SetForward({forward.x, 0, forward.z});
    co_await NextFrame();
  }
}

}  // namespace BossNew
